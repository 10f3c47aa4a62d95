import { execFile, spawn, type ChildProcess } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { promisify } from 'node:util'
import type { Tenant } from '@common/user'
import { createService } from '@server/service'
import type { Demo } from '@server/service/core/demo'
import { readSettings } from '@server/settings'
import { copyDemoDatabase } from './demo-database'
import { serverScript } from './server-script'

export const DEMO_CODE = '123456'
export const DEMO_PASSWORD = 'kestrine-demo'

/** The real server as a process of its own, on a free port and a fresh database. */
export class TestServer {
  url = ''
  readonly dataDir = mkdtempSync(join(tmpdir(), 'kestrine-'))
  private process?: ChildProcess

  constructor(private readonly settings: NodeJS.ProcessEnv = {}) {}

  /** After `kill` it comes back on the same port, with the same data. */
  async start() {
    if (!this.url && this.settings.DEMO !== 'off') copyDemoDatabase(this.dataDir)
    const PORT = this.url ? new URL(this.url).port : '0'
    const env = {
      ...process.env,
      PORT,
      DATA_DIR: this.dataDir,
      DEMO_CODE,
      DEMO_PASSWORD,
      ...this.settings,
    }
    const child = spawn(process.execPath, [serverScript()], {
      env,
      stdio: ['ignore', 'pipe', 'inherit'],
    })
    this.process = child
    this.url = await new Promise((resolve, reject) => {
      child.once('exit', () => reject(new Error('The server did not start')))
      child.stdout.on('data', (text) => {
        const address = /running at (\S+)/.exec(text)?.[1]
        if (address) resolve(address)
      })
    })
    return this
  }

  /** Without warning, as a crash would. */
  async kill() {
    if (this.process?.kill('SIGKILL')) await once(this.process, 'exit')
  }

  /** From now on it takes connections, and answers nothing. */
  hang() {
    this.process?.kill('SIGSTOP')
  }

  async dispose() {
    await this.kill()
    rmSync(this.dataDir, { recursive: true })
  }

  /** Makes the records that a road starts from in this server's database, as a seed would. */
  async arrange<Made>(make: (demo: Demo) => Promise<Made>) {
    const { demo, close } = await createService(readSettings(), join(this.dataDir, 'kestrine.db'))
    return make(demo).finally(close)
  }

  /** Runs `npm run admin` beside this server; answers what it prints, and fails where it refuses. */
  async admin(...words: string[]) {
    const env = { ...process.env, DATA_DIR: this.dataDir }
    const { stdout } = await promisify(execFile)('npm', ['run', '-s', 'admin', ...words], { env })
    return stdout
  }

  /** A service call past the app; answers the whole reply. */
  async call(method: string, url: string, data?: object, token?: string) {
    const header = token ? { Authorization: `Bearer ${token}` } : {}
    const response = await fetch(`${this.url}/cloud/ksn-request`, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify({ method, url, data, header }),
    })
    return response.json()
  }

  /** The token of a demo person at work for a company, their first unless another is named. */
  async tokenOf(username: string, company?: string): Promise<string> {
    const { uuid } = await this.call('get', '/code')
    const login = { username, password: DEMO_PASSWORD, code: DEMO_CODE, uuid, loginType: 1 }
    const token = (await this.call('post', '/auth/ksnlogin', login)).data.access_token
    const { tenantList } = await this.call('get', '/system/user/getUserInfo', {}, token)
    const { id } = tenantList.find((it: Tenant) => it.entName === company) ?? tenantList[0]
    const entry = { companyId: id }
    await this.call('post', '/system/tenant/company/loginToCompany', entry, token)
    return token
  }
}
