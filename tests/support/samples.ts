import { readFileSync } from 'node:fs'
import { basename } from 'node:path'
import { DEMO_FILES } from '../../server/service/core/demo-files'

export interface Sample {
  name: string
  mimeType: string
  buffer: Buffer
}

const sample = (path: string, mimeType: string): Sample => ({
  name: basename(path),
  mimeType,
  buffer: readFileSync(new URL(path, import.meta.url)),
})

/** Small real files to attach. The PDF has two pages; the video lasts two seconds. */
export const SAMPLES = {
  picture: sample(`../../public${DEMO_FILES.weighingSlip}`, 'image/png'),
  pdf: sample(`../../public${DEMO_FILES.contract}`, 'application/pdf'),
  video: sample('./clip.mp4', 'video/mp4'),
}
