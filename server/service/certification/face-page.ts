import { standInPage } from '../core/stand-in'

const page = standInPage('人脸核验', '/static/face-check.svg')

/** What the embedded service shows in place of a face check, which it cannot do. */
export const FACE_PAGES = {
  asking: page(
    '人脸核验（模拟）',
    '本页由内置服务提供，用于代替真实的人脸核验，不会开启摄像头，也不会比对人脸。',
    '确认是本人',
  ),
  passed: page('核验已完成', '请点击左上角返回，查看认证结果。'),
  spent: page('核验链接已失效', '请返回后重新提交认证。'),
}
