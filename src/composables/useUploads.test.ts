/*
 * Cuts uploads off and plays the user through a mocked `showDialog`, to check the second try and
 * what becomes of a question that is already open.
 */
import { flushPromises } from '@vue/test-utils'
import { showDialog } from 'vant'
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { uploadFile } from '@/api/files'
import { UPLOAD_CUT_OFF } from '@/kit/files'
import { askToLeave } from './useUnsaved'
import { useUploads } from './useUploads'

vi.mock('vant')
vi.mock('@/api/files')

test('the files of several fields that are cut off together are all tried again', async () => {
  let agree!: (answer?: undefined) => void
  // `agree` belongs to the latest dialog only, so its one call has to bring back the files of both
  // fields.
  vi.mocked(showDialog).mockImplementation(() => new Promise((resolve) => (agree = resolve)))
  const stored = [vi.fn(), vi.fn()]
  const fields = effectScope().run(() => stored.map((onStored) => useUploads(onStored)))!

  vi.mocked(uploadFile).mockRejectedValue(UPLOAD_CUT_OFF)
  for (const { upload } of fields) upload(new File([], '磅单.png'))
  await flushPromises()
  // Set before the user agrees, since the second try would otherwise be cut off as well.
  vi.mocked(uploadFile).mockResolvedValue('/files/1.png')
  agree()
  await flushPromises()
  for (const onStored of stored) expect(onStored).toHaveBeenCalledOnce()
})

test('who is asked whether to leave as an upload is cut off is asked about that, while still there', async () => {
  const { upload } = effectScope().run(() => useUploads(vi.fn()))!
  // No dialog is ever answered here, so `leaves` can settle only because the cut-off upload ends
  // that question.
  vi.mocked(showDialog).mockReturnValue(new Promise(() => {}))
  vi.mocked(uploadFile).mockRejectedValue(UPLOAD_CUT_OFF)
  const leaves = askToLeave()
  upload(new File([], '磅单.png'))
  expect(await leaves).toBe(false)
  expect(vi.mocked(showDialog).mock.lastCall![0].message).toContain(UPLOAD_CUT_OFF)
})
