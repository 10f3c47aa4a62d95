// `npm start`: the server, after a build if anything that goes into one has changed.
import { execSync } from 'node:child_process'
import { isBuilt } from './build-mark-plugin'

const parent = process.ppid
if (!isBuilt()) execSync('npm run -s build', { stdio: 'inherit' })
await import('../server/main')

// A signal to npm ends the shell between the two, which doesn't pass it on. Started otherwise, the
// server outlives whatever has started it.
if (process.env.npm_lifecycle_event === 'start') {
  setInterval(() => process.ppid === parent || process.emit('SIGTERM'), 100).unref()
}
