/*
 * Lists the text editor's toolbar as data: a label, a drawn sign and an action for each button.
 * The editor is passed in on use, so the list holds no state and can serve several editors.
 */
import type { Editor, Format } from '@/kit/editor'

export interface Tool {
  label: string
  /** The strokes of its sign, on a grid of 24. */
  sign: string
  /** It is highlighted while this is in force at the cursor. */
  format?: Format
  use(editor: Editor): unknown
}

/**
 * The same format is both toggled and used for highlighting, so the two cannot drift apart.
 */
const formatting = (format: Format, label: string, sign: string): Tool => ({
  format,
  label,
  sign,
  use: (editor) => editor.toggle(format),
})

/**
 * Undo and redo have no `format`, as there is nothing in force at the cursor to highlight.
 */
export const TEXT_TOOLS: Tool[] = [
  formatting('bold', '加粗', 'M7 4h6a4 4 0 0 1 0 8H7zM7 12h7a4 4 0 0 1 0 8H7z'),
  formatting('italic', '斜体', 'M10 4h8M6 20h8M14 4l-4 16'),
  formatting('underline', '下划线', 'M7 4v7a5 5 0 0 0 10 0V4M5 20h14'),
  formatting('center', '居中', 'M4 5h16M8 10h8M4 15h16M8 20h8'),
  formatting('right', '右对齐', 'M4 5h16M10 10h10M4 15h16M10 20h10'),
  formatting('justify', '两端对齐', 'M4 5h16M4 10h16M4 15h16M4 20h16'),
  { label: '撤销', sign: 'M8 4 4 9l4 5M4 9h11a5 5 0 0 1 0 11h-4', use: (editor) => editor.undo() },
  { label: '重做', sign: 'm16 4 4 5-4 5M20 9H9a5 5 0 0 0 0 11h4', use: (editor) => editor.redo() },
]

export const PICTURE_SIGN = 'M3 5h18v14H3zM3 16l5-5 5 5 3-3 5 5M16 9h.01'
