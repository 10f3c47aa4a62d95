import { loadCode } from './code'

/** A style's tag, and the editor's operations that set it and take it off. */
const STYLES = {
  bold: ['B', 'bold', 'removeBold'],
  italic: ['I', 'italic', 'removeItalic'],
  underline: ['U', 'underline', 'removeUnderline'],
} as const

type Style = keyof typeof STYLES
export type Format = Style | 'center' | 'right' | 'justify'

export interface EditorState {
  /** Empty while there is neither text nor a picture. */
  html: string
  /** Those in force at the cursor. */
  formats: string[]
  /** Of the picture that was tapped, such as "320 × 240". */
  pictureSize?: string
}

const RESIZE_HANDLES = '.squire-image-resize-container'
const CURSOR_HOLDER = /\u200B/g

/** From a copy: the editor's own reading takes the handles away from under a dragging finger. */
function htmlOf(area: HTMLElement) {
  const copy = area.cloneNode(true) as HTMLElement
  for (const handles of copy.querySelectorAll(RESIZE_HANDLES)) handles.remove()
  const hasContent = copy.textContent.replace(CURSOR_HOLDER, '').trim() || copy.querySelector('img')
  return hasContent ? copy.innerHTML.replace(CURSOR_HOLDER, '') : ''
}

/** Makes `area` a rich-text editor. All that is pasted into it passes through `clean`. */
export async function createEditor(
  area: HTMLElement,
  clean: (html: string) => string,
  onChange: (state: EditorState) => void,
) {
  const { default: Squire } = await loadCode(() => import('squire-rte'))
  const squire = new Squire(area, {
    sanitizeToDOMFragment: (html) => document.createRange().createContextualFragment(clean(html)),
  })
  let picture: HTMLImageElement | undefined

  const styles = Object.values(STYLES)
  const isInForce = ([tag]: (typeof styles)[number]) => squire.hasFormat(tag)

  // Left alone, the next line would undo that a style was just switched on or off.
  const splitBlock = squire.splitBlock.bind(squire)
  squire.splitBlock = (...args) => {
    const held = styles.filter(isInForce)
    splitBlock(...args)
    for (const style of styles) {
      const isHeld = held.includes(style)
      const [, set, takeOff] = style
      if (isHeld !== isInForce(style)) squire[isHeld ? set : takeOff]()
    }
    return squire
  }

  // Where an input method replaces all text of the only line, WebKit takes the line itself away.
  squire.addEventListener('compositionend', () => {
    if (!/^(#text|BR)$/.test(area.firstChild?.nodeName ?? '')) return
    const { startContainer, startOffset } = squire.getSelection()
    area.append(squire.createDefaultBlock([...area.childNodes]))
    getSelection()!.collapse(startContainer, startOffset)
  })

  function formats() {
    const styles = Object.entries(STYLES).filter(([, [tag]]) => squire.hasFormat(tag))
    const cursor = squire.getSelection().startContainer
    const element = cursor instanceof Element ? cursor : cursor.parentElement
    return [...styles.map(([name]) => name), getComputedStyle(element ?? area).textAlign]
  }

  function report() {
    const isChosen = picture?.isConnected && area.querySelector(RESIZE_HANDLES)
    const pictureSize = isChosen ? `${picture!.width} × ${picture!.height}` : undefined
    onChange({ html: htmlOf(area), formats: formats(), pictureSize })
  }

  for (const event of ['input', 'pathChange', 'select']) squire.addEventListener(event, report)
  squire.addEventListener('click', ({ target }: Event) => {
    if (target instanceof HTMLImageElement) picture = target
  })

  function toggle(format: Format) {
    const isSet = formats().includes(format)
    if (format in STYLES) {
      const [, set, takeOff] = STYLES[format as Style]
      squire[isSet ? takeOff : set]()
    } else squire.setTextAlignment(isSet ? '' : format)
    report()
  }

  // The editor counts these as part of what was typed before, unless that is saved.
  function insertPicture(src: string, alt: string) {
    squire.saveUndoState()
    const image = squire.insertImage(src, { alt, style: 'height: auto' })
    // Where it is read, its room is then kept free until it arrives.
    image.onload = () => {
      image.width = image.naturalWidth
      image.height = image.naturalHeight
    }
  }

  function removePicture() {
    squire.saveUndoState()
    picture?.remove()
  }

  /** A click beside a picture takes its handles off; undo would otherwise keep them as content. */
  const command =
    <Args extends unknown[]>(run: (...args: Args) => unknown) =>
    (...args: Args) => {
      area.click()
      run(...args)
    }

  return {
    toggle: command(toggle),
    undo: command(() => squire.undo()),
    redo: command(() => squire.redo()),
    insertPicture: command(insertPicture),
    removePicture: command(removePicture),
    destroy: () => squire.destroy(),
  }
}

export type Editor = Awaited<ReturnType<typeof createEditor>>
