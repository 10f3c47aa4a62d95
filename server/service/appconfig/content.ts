import {
  SHOW_STYLE,
  type AppArticle,
  type AppConfig,
  type AppText,
  type Notice,
} from '@common/app-config'
import { menuPicture } from '../menus/entries'

const ABOUT = 1
const GUIDE = 2
const articlePage = (id: number) => `/pages/my/aboutus/aboutus?id=${id}`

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
      content: `<h3>一笔生意的六个步骤</h3>
<ol>
<li>在通讯录中添加客户、供应商和承运商。</li>
<li>创建销售合同并提交审批。</li>
<li>按合同制定采购计划，核价后生成采购订单。</li>
<li>发布运输需求，派车并确认装货、卸货。</li>
<li>生成销售订单和对账单，客户确认后得到结算单。</li>
<li>申请开票，登记收款和付款。</li>
</ol>`,
    },
  ],
])

export const NOTICES: Notice[] = [
  { title: '新手指南：从合同到收款，六步完成一笔生意', path: articlePage(GUIDE) },
  { title: '待您审批的单据都在待办事项中，请及时处理', path: '/pages/examinewait/examinewait' },
  { title: '装货、卸货可在运单中直接确认', path: '/pages/express/express-list/express-list' },
]

const OPEN_PAGE = 1
const OPEN_NOTHING = 5
const CLEAR_CACHE = 6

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

export const QUESTIONS: AppText[] = [
  ['为什么打不开业务页面？', '使用业务功能前，需要先登录、完成个人实名认证并选择企业。'],
  ['如何切换企业？', '在“我的”中点击企业名称，再选择一家已认证的企业。'],
  [
    '提交审批后还能修改吗？',
    '审批中的单据可以先撤回再修改；已通过的单据需要申请修改，批准后即可编辑。',
  ],
  ['在哪里处理待我审批的单据？', '点击首页的“待审批”，或打开工作台中的“待办事项”。'],
  ['忘记密码怎么办？', '可以在登录页改用短信验证码登录。'],
].map(([title, content], index) => ({ id: index + 1, title, content }))
