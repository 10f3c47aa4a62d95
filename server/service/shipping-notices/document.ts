/*
 * Gives a shipping notice a PDF at an address of its own. Issuing stores the address on the
 * notice; a later request is matched against that stored address, and the PDF is drawn from the
 * record at that moment, so no file is kept here.
 */
import { myFixed } from '@common/decimal'
import { joined } from '@common/loose'
import { noticeLines, type NoticeLine, type ShippingNotice } from '@common/shipping-notice'
import type { Call, OpenCall } from '../core/call'
import { HOSTED, keyedAddress, type HostedDocument } from '../core/hosted'
import { pdfDocument } from '../core/pdf'
import { refuse } from '../core/reply'
import { shippingNotices } from './records'

export const DOCUMENT_PATH = `${HOSTED}/shippingnotice`

/**
 * Only an approved notice has a document, so no draft reaches a supplier. Like an attachment's,
 * the address is kept with the record: it shows nothing that the record does not.
 */
export function issueDocument(call: Call, notice: { id: number }) {
  shippingNotices.update(call, notice, { viewUrl: `${keyedAddress(DOCUMENT_PATH).url}.pdf` })
}

/**
 * The cells follow the column order of the table in noticePdf. Its widths, heading row and total
 * row have five entries too, so a new column has to be added in all four places.
 */
const goodsRow = (line: NoticeLine, at: number) => [
  String(at + 1),
  joined([line.goodsCate, line.goodsMaterial, line.goodsSpec], '\n'),
  `${myFixed(line.preWeight, 3)}`,
  joined(line.goodsSteelmills ?? [], '\n'),
  joined(
    [
      `项目地点：${line.projectAddress}`,
      `送货地址：${line.receiveAddress}`,
      `联系人：${line.receivePerson} ${line.receivePersonTel}`,
      line.remark && `备注：${line.remark}`,
    ],
    '\n',
  ),
]

const signature = (company: string, handler: string, leader: string, day: string) =>
  `${company}\n经办人：${handler}\n负责人：${leader}\n日期：${day}`

function noticePdf(notice: ShippingNotice) {
  // Used twice: as a line of the text and as the last argument of pdfDocument.
  const number = `发货单号：${notice.id}`
  const blocks = [
    notice.subtitle,
    `致供货单位：${notice.toEntName}`,
    `合同编号：${notice.contractCode}`,
    number,
    {
      widths: [7, 20, 16, 16, 41],
      rows: [
        ['序号', '品名/材质/规格', '计划数量(吨)', '产地/品牌', '送货信息'],
        ...noticeLines(notice.itemContent).map(goodsRow),
        ['合计', '', `${myFixed(notice.totalWeight, 3)}`, '', ''],
      ],
    },
    notice.remark && `说明：${notice.remark}`,
    {
      widths: [1, 1],
      rows: [
        [
          signature(
            `供货单位：${notice.toEntName}`,
            notice.toUserName,
            notice.toLeaderName,
            notice.noticeTime,
          ),
          signature(
            `收货单位：${notice.fromEntName}`,
            notice.fromUserName,
            notice.fromLeaderName,
            notice.noticeTime,
          ),
        ],
      ],
    },
  ]
  return pdfDocument(notice.title, blocks, number)
}

export function showDocument(call: OpenCall): HostedDocument {
  // The whole address is compared, including the .pdf ending added on issue, so the key in the
  // path must carry that ending. A notice that was never issued has no such address and is refused
  // as not existing.
  const notice = shippingNotices.first(call, { viewUrl: `${DOCUMENT_PATH}/${call.path.key}` })
  return { type: 'application/pdf', content: noticePdf(notice ?? refuse('通知单不存在')) }
}
