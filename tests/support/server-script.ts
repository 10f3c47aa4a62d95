import { cachedFile } from './build-cache'

/** The server as one script, which starts in a third of the time that its many sources take. */
export const serverScript = () => cachedFile('server.js', 'tests/support/bundle-server.ts')
