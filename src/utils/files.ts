import { extensionOf } from '@/kit/file-names'

type FileKind = 'picture' | 'pdf' | 'video' | 'other'

export function fileKind(url: string): FileKind {
  const extension = extensionOf(url)
  if (['gif', 'jpg', 'jpeg', 'png', 'webp'].includes(extension)) return 'picture'
  if (extension === 'pdf') return 'pdf'
  return extension === 'mp4' ? 'video' : 'other'
}

/** Addresses come from other users too: only http(s) and the app's own paths are opened. */
export const isOpenable = (url: string) => /^(https?:\/\/|\/(?![\s/\\]))/i.test(url)
