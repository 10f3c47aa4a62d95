/*
 * Holds the fixed texts and entries that the app shows of itself, in the shapes that the routes
 * send out. The small builders give entries of one sort the same style, so a list states only what
 * differs. Articles are found by id, and the notices, rows and questions link to them through
 * articlePage, so a link and its article share one constant.
 */
import {
  SHOW_STYLE,
  type AppArticle,
  type AppConfig,
  type AppText,
  type Notice,
} from '@common/app-config'
import { menuPicture } from '../menus/entries'

/**
 * Serves as the key in ARTICLES and as the id in the page's path: articlePage(1) ends in "?id=1",
 * and the article route looks up that number.
 */
const ABOUT = 1
const GUIDE = 2
const articlePage = (id: number) => `/pages/my/aboutus/aboutus?id=${id}`

/**
 * The contents are HTML in template strings, so line breaks and indentation inside them are sent
 * too. An id without an entry is refused by the route.
 */
export const ARTICLES = new Map<number, AppArticle>([
  [
    ABOUT,
    {
      title: '关于我们',
      content: `<p>Kestrine 是为钢材贸易企业打造的移动业务平台。</p>
<p>合同、采购、物流、销售、收付款和仓储在同一条业务链上流转，审批与消息随时送达，让您在货场也能完成一笔生意。</p>`,
    },
  ],
  [
    GUIDE,
    {
      title: '新手指南',
      content: `<h3>开始之前</h3>
<ol>
<li>注册并登录后，点击“工作台”，按提示完成个人实名认证。</li>
<li>在“我的”中点击“选择企业”，再点击您的企业，上传营业执照完成企业认证。企业只需认证一次：企业已认证的，请平台管理员将您添加为成员。</li>
<li>同事各自注册并完成个人实名认证，再由平台管理员添加为企业成员。</li>
<li>请平台管理员登记企业的银行账户和地址：合同上会显示，开票和收款时也需要。</li>
</ol>
<h3>基础资料</h3>
<p>以下均在“工作台”中新增：</p>
<ol>
<li>“客户列表”“供应商列表”“承运商”“服务商”：填写对方的信用代码、银行账户和联系人。采购单有杂费时，须选择收取杂费的服务商。</li>
<li>“车辆管理”：承运商的车辆和司机。</li>
<li>“项目名称”：项目名称、地址和时间，签合同时选用。</li>
</ol>
<p>选择产品或产地时，如果没有您需要的产品或钢厂，请平台管理员添加，再重新打开页面。</p>
<h3>一笔生意</h3>
<p>合同、订单等单据保存后，打开单据，点击“审批”中的“提交审核”；审批人在“待办事项”中处理。</p>
<ol>
<li>“创建合同”：填写销售合同并提交审核。</li>
<li>审批通过后，在合同的“操作”中选择“采购”，生成采购订单并提交审核；通过后在“操作”中点击“上传合同”。</li>
<li>在采购订单的“操作”中选择“发货”，发布运输需求。</li>
<li>打开运输需求，在“操作”中“指派”车辆；车辆派齐后，选择“完成派单”。</li>
<li>在“运单列表”中打开运单，上传装车凭证，货到后上传卸车凭证。</li>
<li>付款：在“采购挂账”中打开挂账单，点击“申请付款”并提交审核；通过后，在“应付账款”中登记付款。</li>
<li>销售：在“采购订单”中点击“选择采购单”，勾选到货的订单后点击“立即销售”，并提交审核。</li>
<li>在“销售订单”中点击“选择销售单”，勾选后点击“立即结算”，生成对账单并提交审核；通过后发送给客户，确认后得到结算单。</li>
<li>收款：在“结算单”中点击“申请开票”，提交审核；通过后在“开票记录”中打开该申请，上传发票；再在“应收账款”中登记收款。</li>
</ol>`,
    },
  ],
])

export const NOTICES: Notice[] = [
  { title: '新手指南：一步步完成第一笔生意', path: articlePage(GUIDE) },
  { title: '待您审批的单据都在待办事项中，请及时处理', path: '/pages/examinewait/examinewait' },
  { title: '装货、卸货可在运单中直接确认', path: '/pages/express/express-list/express-list' },
]

const OPEN_PAGE = 1
const OPEN_NOTHING = 5
const CLEAR_CACHE = 6

/**
 * Opens a page unless told otherwise; only the cache row passes another style, with an empty path
 * as it leads nowhere.
 */
const row = (title: string, icon: string, openPath: string, openStyle = OPEN_PAGE): AppConfig => ({
  title,
  image: menuPicture(icon),
  showStyle: SHOW_STYLE.personalCentre,
  openStyle,
  openPath,
})

export const PERSONAL_CENTRE_ROWS = [
  row('帮助与反馈', 'help', '/pages/my/help/help'),
  row('分享给好友', 'share', '/pages/my/share/share'),
  row('关于我们', 'about', articlePage(ABOUT)),
  row('版本更新', 'version', '/pages/my/edition/edition'),
  row('清除缓存', 'cache', '', CLEAR_CACHE),
]

/**
 * START_ENTRIES picks these by position, so a new order would put the pictures under other titles.
 * The share page gets the whole list.
 */
export const POSTERS = [
  '/static/poster/deal.svg',
  '/static/poster/delivery.svg',
  '/static/poster/approval.svg',
]

const slide = (showStyle: number, title: string, image: string): AppConfig => ({
  title,
  image,
  showStyle,
  openStyle: OPEN_NOTHING,
  openPath: '',
})

/**
 * showStyle must follow the spread, or the personal centre's style from `row` would win.
 */
const tile = (title: string, icon: string, openPath: string): AppConfig => ({
  ...row(title, icon, openPath),
  showStyle: SHOW_STYLE.grid,
})

/** The entries of the guide and of the older home page. */
export const START_ENTRIES = [
  slide(SHOW_STYLE.guide, '一笔生意，一手掌握', POSTERS[0]),
  slide(SHOW_STYLE.guide, '货到哪里，心中有数', POSTERS[1]),
  slide(SHOW_STYLE.guide, '审批消息，随时送达', POSTERS[2]),
  slide(SHOW_STYLE.carousel, '钢材贸易 · 一手掌握', '/static/poster/yard.svg'),
  tile('销售合同', 'sales-contract', '/pages/contract/contract-list/contract-sales-list'),
  tile('采购订单', 'purchase-order', '/pages/purchase/purchase-list/purchase-list'),
  tile('销售订单', 'sales-order', '/pages/sales/sales-list/sales-list'),
  tile('待办事项', 'todo', '/pages/examinewait/examinewait'),
]

/**
 * The third element is optional: without it openPath is undefined and the question links nowhere.
 * Ids count from 1 by position, so moving a question changes its id.
 */
export const QUESTIONS: AppText[] = [
  ['如何完成第一笔生意？', '新手指南从注册到收款、付款，一步步说明。', articlePage(GUIDE)],
  [
    '为什么打不开业务页面？',
    '使用业务功能前，需要先登录、完成个人实名认证，并选择一家已认证的企业。',
  ],
  ['如何切换企业？', '在“我的”中点击企业名称，再选择一家已认证的企业。'],
  [
    '提交审核后还能修改吗？',
    '审批中的单据可以先“撤回审批”再修改；已通过的单据请“提交修改审核”，通过后即可修改。',
  ],
  ['在哪里处理待我审批的单据？', '点击首页的“待审批”，或打开工作台中的“待办事项”。'],
  ['忘记密码怎么办？', '可以在登录页改用短信验证码登录。'],
].map(([title, content, openPath], index) => ({ id: index + 1, title, content, openPath }))
