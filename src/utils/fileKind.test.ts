import { expect, it } from 'vitest'
import { fileKind, fileName } from './fileKind'

it.each([
  ['files/plan(3).pdf', 'plan.pdf'],
  ['a(1)/合同(2)终稿(3).docx', '合同(2)终稿.docx'],
  ['报价)(.xlsx', '报价)(.xlsx'],
  ['合同(草稿).pdf', '合同(草稿).pdf'],
  ['合同(.pdf', '合同(.pdf'],
  ['无括号.pdf', '无括号.pdf'],
])('shows %s as %s', (key, name) => expect(fileName(key)).toBe(name))

it.each([
  ['合同.DOCX', 'doc'],
  ['pdf说明.xlsx', 'xls'],
  ['doc/a.pdf.zip', undefined],
])('takes %s for a %s', (key, kind) => expect(fileKind(key)).toBe(kind))
