import { demoDatabase } from './demo-database'
import { serverScript } from './server-script'

/** Runs before the tests, so that their workers do not all make the same two files at once. */
export default function prepare() {
  demoDatabase()
  serverScript()
}
