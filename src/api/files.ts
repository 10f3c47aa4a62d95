import type { RecognisedInvoice } from '@common/files'
import { getToken } from '@/kit/auth'
import { deployment } from '@/kit/deployment'
import { extensionOf } from '@/kit/file-names'
import { sendToCloud, type TransferOptions } from '@/kit/files'
import { ensureHolder, expireSession, post } from './request'

/** Stores a file in the cloud space and answers its address. Fails with a text for the user. */
export async function uploadFile(
  file: Blob & { name?: string },
  { prefix = 'file', ...options }: TransferOptions & { prefix?: string } = {},
) {
  // The server would refuse it too, but only after the user has waited for all of it to travel.
  const { maxUploadMb } = deployment
  if (file.size > maxUploadMb * 1024 * 1024) throw `文件不能超过${maxUploadMb}MB`

  const cloudPath = `${prefix}_${Date.now()}.${extensionOf(file.name ?? '')}`
  await ensureHolder()
  const token = getToken()
  const { code, msg, fileID } = await sendToCloud(file, cloudPath, token, options)
  if (code === 401) expireSession(token)
  if (code !== 200) throw msg
  return fileID
}

export const purchaseinvoiceOcr = (body: { invoiceContent: string }) =>
  post<RecognisedInvoice[]>('/steel/purchase/purchaseinvoice/sampleOcr', body)
