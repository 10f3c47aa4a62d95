import type { RecognisedInvoice } from '@common/files'
import { getToken } from '@/kit/auth'
import { deployment } from '@/kit/deployment'
import { extensionOf } from '@/kit/file-names'
import { sendToCloud, UPLOAD_CUT_OFF, type TransferOptions } from '@/kit/files'
import { createLanes } from '@/kit/lanes'
import { lightPhoto } from '@/kit/pictures'
import { ensureHolder, expireSession, post } from './request'

/** A browser has six connections to a host, and the service's calls need some of them. */
const inLane = createLanes(3)

/** Stores a file in the cloud space and answers its address. Fails with a text for the user. */
export async function uploadFile(
  chosen: File,
  { prefix = 'file', ...options }: TransferOptions & { prefix?: string } = {},
) {
  const file = await lightPhoto(chosen, options.signal)
  // The server would refuse it too, but only after the user has waited for all of it to travel.
  const { maxUploadMb } = deployment
  if (file.size > maxUploadMb * 1024 * 1024) throw `文件不能超过${maxUploadMb}MB`

  return inLane(async () => {
    await ensureHolder()
    if (options.signal?.aborted) throw UPLOAD_CUT_OFF
    const cloudPath = `${prefix}_${Date.now()}.${extensionOf(file.name)}`
    const token = getToken()
    const { code, msg, fileID } = await sendToCloud(file, cloudPath, token, options)
    if (code === 401) expireSession(token)
    if (code !== 200) throw msg
    return fileID
  })
}

export const purchaseinvoiceOcr = (body: { invoiceContent: string }) =>
  post<RecognisedInvoice[]>('/steel/purchase/purchaseinvoice/sampleOcr', body)
