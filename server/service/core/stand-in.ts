import type { HostedDocument } from './hosted'

/** The pages that the embedded service shows in place of an outside provider's. */
export const standInPage =
  (title: string, picture: string) =>
  (heading: string, text: string, button?: string): HostedDocument => ({
    type: 'text/html; charset=utf-8',
    content: `<!doctype html>
<html lang="zh-CN">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${title}</title>
<style>
  body { margin: 64px 28px; color: #1d2433; font: 15px/1.7 system-ui, sans-serif; text-align: center }
  h1 { margin: 20px 0 8px; font-size: 20px }
  p { margin: 0 0 32px; color: #5b6475 }
  button { width: 100%; height: 44px; border: 0; border-radius: 8px; background: #1777ff; color: #fff; font: inherit }
</style>
<img src="${picture}" alt="" width="140" height="140">
<h1>${heading}</h1>
<p>${text}</p>
${button ? postingButton(button) : ''}`,
  })

/** The answer is shown in place: a second page in the frame would cost a second step back. */
const postingButton = (label: string) => `<button onclick="send()">${label}</button>
<script>
  async function send() {
    const reply = await fetch('', { method: 'POST' })
    document.documentElement.innerHTML = await reply.text()
  }
</script>`
