// `npm run dev`: Vite serves the app with hot reload, in front of a server that restarts on changes.
import { spawn } from 'node:child_process'
import { createServer } from 'vite'
import { deploymentTag } from '../server/cloud/web-app'
import { readSettings } from '../server/settings'

const settings = readSettings()
const serverPort = settings.port + 1
const target = `http://127.0.0.1:${serverPort}`

const vite = await createServer({
  server: {
    host: settings.host,
    port: settings.port,
    strictPort: true,
    proxy: { '^/(cloud|files|hosted|pdf-cmaps|websocket)/': { target, ws: true } },
  },
  optimizeDeps: {
    // Found up front, or the first page to need a library would reload the app.
    entries: ['index.html', 'src/**/*.vue'],
    // Bundled ahead, its icon font would escape tools/icon-plugin.ts.
    exclude: ['vant'],
  },
  plugins: [
    {
      name: 'kestrine:deployment',
      transformIndexHtml: (html) =>
        html.replace('</head>', () => `${deploymentTag(settings)}</head>`),
    },
  ],
})
await vite.listen()

const watch = ['node_modules/tsx/dist/cli.mjs', 'watch', '--clear-screen=false', 'server/main.ts']
const server = spawn(process.execPath, watch, {
  env: { ...process.env, HOST: '127.0.0.1', PORT: String(serverPort) },
  stdio: ['ignore', 'pipe', 'inherit'],
})

// The address to open is Vite's, not the one that the server announces.
const address = `http://${settings.host}:${settings.port}`
server.stdout
  .setEncoding('utf8')
  .on('data', (text: string) => process.stdout.write(text.replace(target, address)))
process.on('exit', () => server.kill())
process.on('SIGINT', () => process.exit())
