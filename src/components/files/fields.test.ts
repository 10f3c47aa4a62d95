/*
 * Drives the file fields through uploads and recognitions that end when the test says so, in
 * whatever order it likes. The mocked calls park their promises in `calls`, `formWith` puts a
 * field and a save button into one page, and `answer` or a `reject` ends a call. That makes it
 * possible to remove a file, type or save while work is still under way.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { h, reactive, type VNode } from 'vue'
import type { RecognisedInvoice } from '@common/files'
import { purchaseinvoiceOcr, uploadFile } from '@/api/files'
import { useSave } from '@/composables/useSave'
import NewPicker from '@/features/invoices/NewPicker.vue'
import { confirm, toast } from '@/kit/feedback'
import { UPLOAD_CUT_OFF } from '@/kit/files'
import { PAGE_CONTEXT } from '@/kit/page'
import KsnFilePicker from './KsnFilePicker.vue'
import UploadSheet from './UploadSheet.vue'

vi.mock('@/api/files')
vi.mock('@/kit/feedback')

/** The calls that are under way, by file name or by the files to be read; the test ends them. */
const calls: Record<string, { resolve(result: unknown): void; reject(reason: string): void }> = {}
/**
 * A later call of the same name replaces the entry, so after a retry `answer` ends the new
 * attempt.
 */
const pending = <Result>(name: string) =>
  new Promise<Result>((resolve, reject) => (calls[name] = { resolve, reject }))

/**
 * The default result is the stored path, as '/a.png' for 'a.png'. The flush lets the field take it
 * in before the test goes on.
 */
async function answer(name: string, result: unknown = `/${name}`) {
  calls[name].resolve(result)
  await flushPromises()
}

beforeEach(() => {
  // The reset also takes away the implementations, so they have to be set after it.
  vi.resetAllMocks()
  vi.mocked(uploadFile).mockImplementation(({ name = '' }, options) => {
    // A cancelled upload fails as a real one would; without this its promise would stay open for
    // good.
    options?.signal?.addEventListener('abort', () => calls[name].reject('cut off'))
    return pending(name)
  })
  // Recognitions are kept by the joined paths they were asked for, such as '/a.png,/b.png'.
  vi.mocked(purchaseinvoiceOcr).mockImplementation((body) => pending(body.invoiceContent))
})

/** A page with one field and a save button. */
function formWith(field: () => VNode) {
  const send = vi.fn(async () => ({ code: 200 }))
  // No real page is mounted, so the context that the field and `useSave` share is provided by
  // hand.
  const context = {
    page: { sheets: new Set(), backHandlers: new Set() },
    regions: { root: document.body, body: document.body, footer: document.body },
    holds: new Set(),
  }
  const page = mount(
    {
      setup() {
        const { save } = useSave({ send })
        return () => h('div', [field(), h('button', { id: 'save', onClick: () => save() })])
      },
    },
    { global: { provide: { [PAGE_CONTEXT]: context } } },
  )
  return {
    page,
    send,
    save: () => page.get('#save').trigger('click'),
    // The event is raised on the sheet itself, which spares the test a file dialog.
    async choose(...names: string[]) {
      for (const name of names)
        page.getComponent(UploadSheet).vm.$emit('choose', new File([], name))
      await flushPromises()
    },
    async remove(index: number) {
      await page.findAll('[aria-label="删除文件"]')[index].trigger('click')
      await flushPromises()
    },
  }
}

const filesOf = (record: { files: string }) => ({
  modelValue: record.files,
  'onUpdate:modelValue': (files?: string | null) => (record.files = files ?? ''),
})

// After c.png the value is '/old.pdf,/kept.pdf,/c.png', and removing the first leaves
// '/kept.pdf,/c.png'. a.png is then added to that, not to the value from when its upload began, so
// the order is that of finishing.
test('files join the value of the moment as they finish; a failed one is left out', async () => {
  const record = reactive({ files: '/old.pdf,/kept.pdf' })
  const form = formWith(() => h(KsnFilePicker, filesOf(record)))

  await form.choose('a.png', 'b.png', 'c.png')
  await answer('c.png')
  await form.remove(0)
  calls['b.png'].reject('不支持该文件格式')
  await answer('a.png')

  expect(record.files).toBe('/kept.pdf,/c.png,/a.png')
  expect(toast).toHaveBeenCalledExactlyOnceWith('上传失败~\nb.png\n不支持该文件格式')

  // Emptying the value from outside has to take the tiles away too.
  record.files = ''
  await flushPromises()
  expect(form.page.find('.file-tile').exists()).toBe(false)
})

test('one notice names all failed files, and sends those again that were cut off', async () => {
  const record = reactive({ files: '' })
  const form = formWith(() => h(KsnFilePicker, filesOf(record)))
  // The answer to the notice is yes, which is what sends b.png again.
  vi.mocked(confirm).mockResolvedValue(true)

  await form.choose('a.svg', 'b.png')
  calls['a.svg'].reject('不支持该文件格式')
  calls['b.png'].reject(UPLOAD_CUT_OFF)
  await flushPromises()
  expect(vi.mocked(confirm).mock.lastCall![0].text).toMatch(/a\.svg\n.+\nb\.png/)
  await answer('b.png')
  expect(record.files).toBe('/b.png')
  // Two first attempts and one retry: a.svg was refused for its format and is not sent again.
  expect(uploadFile).toHaveBeenCalledTimes(3)
})

test('a form is saved only once its last upload has ended or was cancelled', async () => {
  const record = reactive({ files: '' })
  const form = formWith(() => h(KsnFilePicker, filesOf(record)))

  await form.choose('a.png', 'stuck.png')
  await answer('a.png')
  await form.save()
  expect(form.send).not.toHaveBeenCalled()

  // Index 1 is the upload still running. Removing it aborts the call, which frees the form and
  // adds no notice of failure.
  await form.remove(1)
  await form.save()
  expect(form.send).toHaveBeenCalledOnce()
  expect(toast).toHaveBeenCalledExactlyOnceWith('文件上传中，请稍候')
})

test('each invoice stays with its file, and what was typed outlasts every recognition', async () => {
  const record = reactive({ files: '', invoices: [] as RecognisedInvoice[] })
  const form = formWith(() =>
    h(NewPicker, {
      ...filesOf(record),
      invoices: record.invoices,
      'onUpdate:invoices': (invoices) => (record.invoices = invoices),
    }),
  )
  const read = (...numbers: string[]) => ({
    code: 200,
    data: numbers.map((invoiceNumber) => ({ invoiceNumber, totalAmount: 100, taxRate: 13 })),
  })

  // Each finished upload asks for all files so far, so three recognitions are open at once.
  await form.choose('a.png', 'b.png', 'c.png')
  for (const name of ['a.png', 'b.png', 'c.png']) await answer(name)
  await form.page.findAll('[placeholder="请输入发票金额"]')[1].setValue('88.5')
  await form.remove(0)
  // The answers come out of order, and a.png is gone by now. b.png is second in both longer lists,
  // so it gets '9' and then '2' from the later request, while its typed 88.5 stays. The '7' that
  // comes last belongs to a.png alone and is dropped.
  await answer('/a.png,/b.png', read('8', '9'))
  await answer('/a.png,/b.png,/c.png', read('1', '2', '3'))
  await answer('/a.png', read('7'))

  expect(record.invoices).toEqual([
    { invoiceNumber: '2', totalAmount: '88.5', taxRate: 13 },
    { invoiceNumber: '3', totalAmount: 100, taxRate: 13 },
  ])
})
