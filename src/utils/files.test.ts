/*
 * Pins how addresses are sorted by extension, and which may be opened.
 */
import { expect, test } from 'vitest'
import { fileKind, isOpenable } from './files'

test.each([
  ['/files/a.JPG', 'picture'],
  ['https://host.test/a.b.webp', 'picture'],
  ['/files/a.Pdf', 'pdf'],
  ['/files/a.mp4', 'video'],
  ['/files/a.pdf.docx', 'other'],
  ['pdf', 'other'],
])('%s is of the kind %s', (url, kind) => expect(fileKind(url)).toBe(kind))

test.each([
  ['HTTPS://host.test/a', true],
  ['/files/a.png', true],
  ['javascript:alert(1)//https://a.pdf', false],
  [' javascript:alert(1)', false],
  ['data:text/html,<script>', false],
  ['//host.test/a', false],
  ['/\\host.test/a', false],
])('%s may be opened: %s', (url, may) => expect(isOpenable(url)).toBe(may))
