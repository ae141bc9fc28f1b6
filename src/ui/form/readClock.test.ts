import { expect, test } from 'vitest';
import { readClock } from './readClock.ts';

test.each([
  ['9:30', '09:30'],
  ['0930', '09:30'],
  ['23.59', '23:59'],
  ['９：３０', '09:30'],
  ['14 h 30', '14:30'],
  ['14h', '14:00'],
  ['2.30pm', '14:30'],
  ['2 pm', '14:00'],
  ['12:05 a.m.', '00:05'],
  ['24:00', ''],
  ['9:60', ''],
  ['9:', ''],
  ['9', ''],
  ['', ''],
])('reads %j as %j', (typed, time) => {
  expect(readClock(typed)).toBe(time);
});
