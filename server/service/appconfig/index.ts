import { z } from 'zod'
import type { AppVersion } from '@common/app-config'
import type { Area } from '../core/area'
import type { UserCall } from '../core/call'
import { filled, parse } from '../core/fields'
import { Kind } from '../core/kind'
import { refuse, rowsReply } from '../core/reply'
import { filterNumber } from '../core/resource'
import { loggedIn, open } from '../core/route'
import { ARTICLES, NOTICES, PERSONAL_CENTRE_ROWS, QUESTIONS } from './content'

/** The `textStyle` of frequently asked questions, which are the only texts here. */
const FAQ = 1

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

export const appConfigArea: Area = {
  name: 'appconfig',
  routes: [
    open.post('/app/app/appconfig/getAppIndexConfig', () => ({ noticeList: NOTICES })),
    open.post('/app/app/appconfig/getAppMyConfig', () => ({ configList: PERSONAL_CENTRE_ROWS })),
    open.post('/app/app/appversion/getAppVersion', () => UP_TO_DATE),
    loggedIn.get(
      '/app/app/apparticle/:id',
      ({ path }) => ARTICLES.get(Number(path.id)) ?? refuse('文章不存在'),
    ),
    loggedIn.get('/app/app/apptext/list', ({ input }) =>
      rowsReply((filterNumber(input.textStyle) ?? FAQ) === FAQ ? QUESTIONS : []),
    ),
    loggedIn.post('/app/app/appcid/addUserCid', registerDevice),
  ],
}
