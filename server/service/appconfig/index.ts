import { z } from 'zod'
import { FAQ, type AppVersion, type ShareInfo } from '@common/app-config'
import type { Area } from '../core/area'
import type { OpenCall, UserCall } from '../core/call'
import { filled, parse } from '../core/fields'
import { Kind } from '../core/kind'
import { refuse, rowsReply } from '../core/reply'
import { filterNumber } from '../core/resource'
import { loggedIn, open } from '../core/route'
import {
  ARTICLES,
  NOTICES,
  PERSONAL_CENTRE_ROWS,
  POSTERS,
  QUESTIONS,
  START_ENTRIES,
} from './content'

/** This service hands out the app itself, so whoever runs the app has its newest version. */
const UP_TO_DATE: AppVersion = { forceUpdate: false, downloadUrl: '' }

const devices = new Kind<{ cid: string; userId: number }>('device', {
  label: '设备',
  indexes: ['cid'],
})

/** A device belongs to whoever logged in on it last, whatever user the body names. */
function registerDevice(call: UserCall) {
  const { cid } = parse(z.object({ cid: filled('缺少设备标识') }), call.body)
  devices.removeAll(call, { cid })
  devices.insert(call, { cid, userId: call.user.id })
}

function startEntries({ body }: OpenCall) {
  const { showStyles } = parse(z.object({ showStyles: z.array(z.number()) }), body)
  return START_ENTRIES.filter((entry) => showStyles.includes(entry.showStyle))
}

/** Without a public address, the app fills in the one that it was opened at. */
const shareInfo = ({ settings }: UserCall): ShareInfo => ({
  shareUrl: `${settings.publicUrl}/`,
  imageList: POSTERS,
})

/**
 * What the app shows of itself: articles, help texts, notices, guide slides and posters. They are
 * fixed, in `content.ts`.
 */
export const appConfigArea: Area = {
  name: 'appconfig',
  routes: [
    open.post('/app/app/appconfig/getAppIndexConfig', () => ({ noticeList: NOTICES })),
    open.post('/app/app/appconfig/getAppMyConfig', () => ({ configList: PERSONAL_CENTRE_ROWS })),
    open.post('/app/app/appconfig/getAppGuideConfig', (call) => ({
      configList: startEntries(call),
    })),
    open.post('/app/app/appconfig/listAppConfig', (call) => ({ rows: startEntries(call) })),
    open.post('/app/app/appnotice/listAppNotice', () => ({ rows: NOTICES })),
    loggedIn.post('/app/app/appconfig/getAppShareInfo', shareInfo),
    open.post('/app/app/appversion/getAppVersion', () => UP_TO_DATE),
    open.get(
      '/app/app/apparticle/:id',
      ({ path }) => ARTICLES.get(Number(path.id)) ?? refuse('文章不存在'),
    ),
    loggedIn.get('/app/app/apptext/list', ({ input }) =>
      rowsReply((filterNumber(input.textStyle) ?? FAQ) === FAQ ? QUESTIONS : []),
    ),
    loggedIn.post('/app/app/appcid/addUserCid', registerDevice),
  ],
}
