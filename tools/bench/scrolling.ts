import type { Locator, Page } from '@playwright/test'

/** The next list that opens gets `rows` rows as its first page, and reads on from there. */
export const startWithRows = (page: Page, rows: number) =>
  page.route('**/cloud/ksn-request', (route) => {
    const call = route.request().postDataJSON()
    const url = call.url.replace(
      /pageSize=10(&.*pageNum=)(\d+)/,
      (_: string, between: string, at: string) =>
        at === '1'
          ? `pageSize=${rows}${between}1`
          : `pageSize=10${between}${rows / 10 + Number(at) - 1}`,
    )
    return route.continue({ postData: { ...call, url } })
  })

/** The times between the frames of a brisk scroll from the middle of `body`, shortest first. */
export const frameTimes = (body: Locator) =>
  body.evaluate(async (element) => {
    element.scrollTop = element.scrollHeight / 2
    const times: number[] = []
    let last = await new Promise(requestAnimationFrame)
    while (times.length < 300) {
      element.scrollTop += 40
      const now = await new Promise(requestAnimationFrame)
      times.push(now - last)
      last = now
    }
    return times.sort((a, b) => a - b)
  })

/** Milliseconds from reaching the end of the list in `body` to the frame with further rows. */
export const timeToNextPage = (body: Locator) =>
  body.evaluate(async (element) => {
    const list = element.querySelector('.paged-list')!
    const [start, held] = [performance.now(), list.childElementCount]
    while (list.childElementCount === held) {
      element.scrollTop = element.scrollHeight
      await new Promise(requestAnimationFrame)
    }
    return performance.now() - start
  })
