/** Attachments for seeded records. They ship with the app, so a seed writes nothing to disk. */
export const DEMO_FILES = {
  contract: '/static/demo/contract.pdf',
  weighingSlip: '/static/demo/weighing-slip.png',
  voucher: '/static/demo/voucher.png',
  idCard: '/static/demo/id-card.png',
  licence: '/static/demo/licence.png',
  truck: '/static/demo/truck.png',
}
