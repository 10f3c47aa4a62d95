import { isIP } from 'node:net'
import { join, resolve } from 'node:path'
import { firstFailure } from '@common/check'

export const USUAL_DEMO_PASSWORD = 'kestrine-demo'

/** An address that paths are appended to. */
const baseAddress = (text = '') => text.replace(/\/$/, '')

const isPort = (port: number) => Number.isInteger(port) && port >= 0 && port <= 65535
/** An IP address, or a range of them such as 10.0.0.0/8. */
const isNetwork = (text: string) => /^[^/]+(\/\d+)?$/.test(text) && !!isIP(text.split('/')[0])
const isWebAddress = (text: string) => /^https?:\/\//i.test(text) && URL.canParse(text)

/** Node runs in UTC, without a word, where it doesn't know the zone that TZ names. */
function isTimeZone(name: string) {
  const days = [0, 6].map((month) => new Date(2026, month))
  // Zones such as "CST-8" work, though `Intl` refuses them.
  if (days.some((day) => day.getTimezoneOffset())) return true
  try {
    const timeZone = name.replace(/0$/, '')
    const inZone = (day: Date, timeZone: string) => day.toLocaleString('en', { timeZone })
    return days.every((day) => inZone(day, timeZone) === inZone(day, 'UTC'))
  } catch {
    return false
  }
}

/** The settings of a deployment; README.md says what each one does. Throws on one that cannot work. */
export function readSettings(env: NodeJS.ProcessEnv = process.env) {
  const settings = {
    port: Number(env.PORT || 8080),
    host: env.HOST || '127.0.0.1',
    dataDir: resolve(env.DATA_DIR || 'data'),
    publicUrl: baseAddress(env.PUBLIC_URL),
    trustedProxies: (env.TRUSTED_PROXY || '').split(/[\s,]+/).filter(Boolean),
    maxUploadMb: Number(env.MAX_UPLOAD_MB || 100),
    webHost: baseAddress(env.WEB_HOST),
    agreement: {
      title: env.AGREEMENT_TITLE || '入驻协议',
      url: env.AGREEMENT_URL || '/static/agreement.html',
    },
    map: {
      url: baseAddress(env.MAP_URL),
      key: env.MAP_KEY || '',
      global: env.MAP_GLOBAL || 'MapService',
    },
    serviceUrl: env.SERVICE_URL || '',
    appCode: env.KSN_APP_CODE || 'KESTRINEDEMO',
    demo: env.DEMO !== 'off',
    demoPassword: env.DEMO_PASSWORD || USUAL_DEMO_PASSWORD,
    demoCode: env.DEMO_CODE || '',
  }
  const { port, maxUploadMb, serviceUrl, publicUrl, webHost, map } = settings
  const { trustedProxies, demoCode } = settings
  const fault = firstFailure([
    [isPort(port), 'PORT must be a whole number from 0 to 65535'],
    [['on', 'off'].includes(env.DEMO || 'on'), 'DEMO must be on or off'],
    [!env.TZ || isTimeZone(env.TZ), 'TZ must be a time zone, such as Asia/Shanghai'],
    // The fields for such a code take no letters.
    [/^\d{0,6}$/.test(demoCode), 'DEMO_CODE must be up to six digits'],
    [trustedProxies.every(isNetwork), 'TRUSTED_PROXY must be IP addresses, separated by commas'],
    [maxUploadMb > 0, 'MAX_UPLOAD_MB must be a number above 0'],
    [!serviceUrl || isWebAddress(serviceUrl), 'SERVICE_URL must be an http:// or https:// address'],
    [!publicUrl || isWebAddress(publicUrl), 'PUBLIC_URL must be an http:// or https:// address'],
    // That service fetches the uploads, so their addresses must hold for it too.
    [!serviceUrl || publicUrl, 'SERVICE_URL needs PUBLIC_URL, the outside address of this server'],
    [!webHost || isWebAddress(webHost), 'WEB_HOST must be an http:// or https:// address'],
    [!map.url || isWebAddress(map.url), 'MAP_URL must be an http:// or https:// address'],
  ])
  if (fault) throw new Error(fault)
  return settings
}

export type Settings = ReturnType<typeof readSettings>

type DataFolder = Pick<Settings, 'dataDir'>

export const databaseFile = ({ dataDir }: DataFolder) => join(dataDir, 'kestrine.db')
export const uploadFolder = ({ dataDir }: DataFolder) => join(dataDir, 'files')
