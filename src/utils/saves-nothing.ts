import { toast } from '@/kit/feedback'

export const SAVES_NOTHING = '示例页面，不会保存任何内容'

/** What a button for adding to the catalogue does: the catalogue is kept outside the app. */
export const saySavesNothing = () => toast(SAVES_NOTHING)
