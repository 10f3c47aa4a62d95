import type { HostedDocument } from '../core/hosted'

const page = (heading: string, body: string): HostedDocument => ({
  type: 'text/html; charset=utf-8',
  content: `<!doctype html>
<html lang="zh-CN">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>人脸核验</title>
<style>
  body { margin: 64px 28px; color: #1d2433; font: 15px/1.7 system-ui, sans-serif; text-align: center }
  h1 { margin: 20px 0 8px; font-size: 20px }
  p { margin: 0 0 32px; color: #5b6475 }
  button { width: 100%; height: 44px; border: 0; border-radius: 8px; background: #1777ff; color: #fff; font: inherit }
</style>
<img src="/static/face-check.svg" alt="" width="140" height="140">
<h1>${heading}</h1>
${body}`,
})

/** What the embedded service shows in place of a face check, which it cannot do. */
export const FACE_PAGES = {
  asking: page(
    '人脸核验（模拟）',
    `<p>本页由内置服务提供，用于代替真实的人脸核验，不会开启摄像头，也不会比对人脸。</p>
    <button onclick="pass()">确认是本人</button>
    <script>
      // Shown in place: a second page in the frame would cost the user a second step back.
      async function pass() {
        const reply = await fetch('', { method: 'POST' })
        document.documentElement.innerHTML = await reply.text()
      }
    </script>`,
  ),
  passed: page('核验已完成', '<p>请点击左上角返回，查看认证结果。</p>'),
  spent: page('核验链接已失效', '<p>请返回后重新提交认证。</p>'),
}
