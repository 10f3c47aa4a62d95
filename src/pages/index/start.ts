import { switchTab } from '@/kit/navigation'
import { getStorage, setStorage } from '@/kit/storage'

const LAUNCHED = 'launchFlag'

export const isFirstLaunch = () => !getStorage(LAUNCHED)
export const hasLaunched = () => ['true', '1'].includes(getStorage(LAUNCHED))
export const markLaunched = () => setStorage(LAUNCHED, 'true')

export const goHome = () => switchTab('/pages/index/new_index')

/** The first page of a configured list, in the service's own order. */
export const firstPage = (pageSize = 1000) =>
  ({ pageNum: 1, pageSize, orderByColumn: 'paixu', isAsc: 'asc' }) as const
