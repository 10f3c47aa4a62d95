/*
 * Carries out a configured entry: its `openStyle` selects between pages, tabs, outside addresses,
 * the built-in web view and a renewal of the kept files.
 */
import type { AppConfig } from '@common/app-config'
import { loadCode, loadFirst } from '@/kit/code'
import { toastSuccess } from '@/kit/feedback'
import { renewKeptFiles } from '@/kit/installation'
import { navigateTo, openAddress, switchTab } from '@/kit/navigation'
import type { Route } from '@/kit/page-table'
import { openOutside } from '@/kit/runtime'

/**
 * A style that is not listed here matches no case, and nothing happens.
 */
const OPEN_STYLE = { page: 1, tab: 2, outside: 3, viewer: 4, clearCache: 6 }

/** Opens an entry that the service has configured, in the way that it names. */
export async function configClick({ openStyle, openPath, title }: AppConfig) {
  switch (openStyle) {
    case OPEN_STYLE.page:
      return openAddress(openPath)
    case OPEN_STYLE.tab:
      return switchTab(openPath as Route)
    case OPEN_STYLE.outside:
      return openOutside(openPath)
    case OPEN_STYLE.viewer:
      return navigateTo('/pages/webview/webview', { openUrl: openPath, title })
    case OPEN_STYLE.clearCache:
      // Awaited, so that the success message can't appear before the renewal has ended.
      await loadFirst(() => loadCode(renewKeptFiles))
      return toastSuccess('缓存清理完成')
  }
}
