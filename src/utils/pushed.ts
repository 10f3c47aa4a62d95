import type { Sending } from '@common/company'
import { isYes } from '@common/flag'
import type { ApiResult } from '@common/protocol'
import { toast, toastSuccess } from '@/kit/feedback'

/** The contract or order is another firm's, which has pushed it to ours. */
export const isPushedToUs = ({ source }: { source: number }) => isYes(source)

/** Says `success`, unless the service tells that the record has reached nobody. */
export function sayPushed(success: string, { data }: ApiResult<Sending | null>) {
  if (data?.isReached === false) toast('对方尚未入驻，请线下发送，收到答复后点击“确认”')
  else toastSuccess(success)
}
