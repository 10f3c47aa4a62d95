/*
 * Checks that a file of an earlier build, absent from the current one, is still served under its
 * old address. A throwaway build goes to keepAssets, then a fresh app is asked for the file
 * without opening a port.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import Fastify from 'fastify'
import { expect, onTestFinished, test } from 'vitest'
import { keepAssets } from '../../tools/former-assets-plugin'
import { readSettings } from '../settings'
import { webApp } from './web-app'

test('an app that was opened before a deployment still gets its code', async () => {
  const build = mkdtempSync(join(tmpdir(), 'kestrine-build-'))
  // The process number keeps the name apart from real assets in the shared cache folder.
  const name = `viewer-${process.pid}.js`
  onTestFinished(() => {
    rmSync(build, { recursive: true })
    rmSync(join('.cache/former-builds/assets', name), { force: true })
  })
  mkdirSync(join(build, 'assets'))
  writeFileSync(join(build, 'assets', name), 'the old viewer')
  keepAssets(build)

  const app = Fastify()
  await webApp(app, readSettings())
  const headers = { 'accept-encoding': 'gzip, br' }
  const answer = await app.inject({ url: `/assets/${name}`, headers })
  expect([answer.statusCode, answer.body]).toEqual([200, 'the old viewer'])
})
