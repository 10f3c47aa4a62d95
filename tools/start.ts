// `npm start`: the server, after a build if anything that goes into one has changed.
import { execSync } from 'node:child_process'
import { isBuilt } from './build-mark-plugin'

if (!isBuilt()) execSync('npm run -s build', { stdio: 'inherit' })
await import('../server/main')
