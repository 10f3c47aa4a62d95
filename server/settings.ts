import { resolve } from 'node:path'

/** An address that paths are appended to. */
const baseAddress = (text = '') => text.replace(/\/$/, '')

/** The settings of a deployment; README.md says what each one does. */
export function readSettings(env: NodeJS.ProcessEnv = process.env) {
  return {
    port: Number(env.PORT || 8080),
    host: env.HOST || '127.0.0.1',
    dataDir: resolve(env.DATA_DIR || 'data'),
    publicUrl: baseAddress(env.PUBLIC_URL),
    maxUploadMb: Number(env.MAX_UPLOAD_MB || 100),
    webHost: baseAddress(env.WEB_HOST),
    agreement: {
      title: env.AGREEMENT_TITLE || '入驻协议',
      url: env.AGREEMENT_URL || '/static/agreement.html',
    },
    serviceUrl: env.SERVICE_URL || '',
    appCode: env.KSN_APP_CODE || 'KESTRINEDEMO',
    demoPassword: env.DEMO_PASSWORD || 'kestrine-demo',
    demoCode: env.DEMO_CODE || '',
  }
}

export type Settings = ReturnType<typeof readSettings>
