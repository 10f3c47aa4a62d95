import { isBuilt } from '../../tools/build-mark-plugin'

/** The roads walk through the last build, which must not be older than the code that they test. */
export default function checkBuild() {
  if (!isBuilt()) throw new Error('The app has changed since its last build. Run `npm run build`.')
}
