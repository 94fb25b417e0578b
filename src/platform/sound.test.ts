import { expect, test } from 'vitest'
import { SoundCutter } from './sound'

test('pieces have one length, and no sample is lost between them or at the end', () => {
  const cutter = new SoundCutter(5)
  const samples = Array.from({ length: 23 }, (_, i) => i)
  const pieces = [samples.slice(0, 3), samples.slice(3, 17), samples.slice(17)]
    .flatMap(stretch => cutter.add(Float32Array.from(stretch, value => value / 0x7fff)))
  expect(pieces.map(piece => piece.length)).toEqual([5, 5, 5, 5])
  expect([...pieces, cutter.rest()].flatMap(piece => [...piece])).toEqual(samples)
  expect(cutter.rest()).toHaveLength(0)
})

test('what is too loud stays at the loudest', () => {
  expect([...new SoundCutter(2).add(Float32Array.of(1.5, -7))[0]]).toEqual([0x7fff, -0x7fff])
})
