import { expect, it } from 'vitest'
import { readQuery, splitAddress, writeQuery } from './query'

it('reads addresses in the form in which pages write them', () => {
  const file = 'blob:http://127.0.0.1/x#3.jpg'
  expect(splitAddress(`/pages/a?src=${file}&n=1`)).toEqual({ path: '/pages/a', rawQuery: `src=${file}&n=1` })
  expect(readQuery(`src=${file}&title=涨了5%&q=%E6%88%BF&empty=&url=/x?y=1`)).toEqual({
    src: file,
    title: '涨了5%',
    q: '房',
    empty: '',
    url: '/x?y=1',
  })
  expect(writeQuery({ word: '房&价', n: 0, on: false, list: [1], gone: undefined })).toBe(
    'word=%E6%88%BF%26%E4%BB%B7&n=0&on=false',
  )
})
