import type { AppConfig } from '@/api/appconfig'
import { toastSuccess } from '@/kit/feedback'
import { navigateTo, switchTab } from '@/kit/navigation'
import { clearCache, openOutside } from '@/kit/runtime'

/** Opens an entry that the service has configured, in the way that it names. */
export async function configClick({ openStyle, openPath, title }: AppConfig) {
  switch (Number(openStyle)) {
    case 1:
      return navigateTo(openPath)
    case 2:
      return switchTab(openPath)
    case 3:
      return openOutside(openPath)
    case 4:
      return navigateTo('/pages/webview/webview', { openUrl: openPath, title })
    case 6:
      await clearCache()
      return toastSuccess('缓存清理完成')
  }
}
