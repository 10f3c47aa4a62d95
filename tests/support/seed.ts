// Makes a demo database, under the default settings, in the file that its argument names.
import { createService } from '@server/service'
import { readSettings } from '@server/settings'

const service = await createService(readSettings({}), process.argv[2])
service.close()
