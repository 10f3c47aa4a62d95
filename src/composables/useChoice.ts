import type { ApiResult } from '@common/protocol'
import { dataOf } from '@/api/request'
import { withLoading } from '@/kit/feedback'
import { newestOnly } from '@/utils/async'

/**
 * For a choice that only a further reading makes whole; answers the function that makes the choice.
 * The form keeps its former one until `take` is called, also where the reading fails, and meanwhile
 * the loading mask keeps the user from saving.
 */
export function useChoice<Choice, Data>(
  read: (choice: Choice) => Promise<ApiResult<Data>>,
  take: (data: Data, choice: Choice) => unknown,
) {
  const readNewest = newestOnly(read)
  return async (choice: Choice) => {
    const reply = await withLoading(readNewest(choice))
    if (reply) take(dataOf(reply), choice)
  }
}
