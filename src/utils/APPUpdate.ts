import type { AppVersion, InstalledVersion } from '@common/app-config'
import { isYes } from '@common/flag'
import { getAppVersion } from '@/api/appconfig'
import { navigateTo } from '@/kit/navigation'
import { isAndroid } from '@/kit/platform'
import { installedVersion, openOutside, restartApp } from '@/kit/runtime'
import { topPage } from '@/kit/stack'
import { getStorage, setStorage } from '@/kit/storage'

/** The resource package for which the app has last restarted by itself. */
const RESTARTED_FOR = 'Dozor-Update'

const isResourcePackage = (url: string) => /\.wgt$/i.test(url)
const isAndroidPackage = (url: string) => /\.apk($|\?)/i.test(url)

export const getCurrentNo = (): InstalledVersion => ({
  version: installedVersion.replaceAll('.', ''),
  versionStr: installedVersion,
})

/** The update that the service has for this phone. */
export async function getServerNo(): Promise<AppVersion | undefined> {
  const { code, data } = await getAppVersion(getCurrentNo())
  const isForOthers = !isAndroid && isAndroidPackage(data?.downloadUrl)
  return code === 200 && !isForOthers ? data : undefined
}

/** Our resources come from our own server alone: a restart fetches them, and no package is run. */
export async function applyUpdate(downloadUrl: string) {
  if (isResourcePackage(downloadUrl)) restartApp()
  else if (/\.apk$/i.test(downloadUrl))
    await navigateTo('/pages/upgrade/upgrade', { url: downloadUrl })
  else await openOutside(downloadUrl)
}

/** Applies a forced update at launch. Every failure ends the check silently. */
export async function checkUpdate() {
  const answer = await getServerNo().catch(() => undefined)
  if (!answer || !isYes(answer.forceUpdate)) return
  const { downloadUrl } = answer
  if (isResourcePackage(downloadUrl)) {
    // The answer may come late, when the user is in a form. The next launch has the new version.
    if (topPage.value && !topPage.value.isTab) return
    // A service that goes on demanding the package must not restart the app for ever.
    if (getStorage(RESTARTED_FOR) === downloadUrl) return
    if (!setStorage(RESTARTED_FOR, downloadUrl)) return
  }
  await applyUpdate(downloadUrl)
}
