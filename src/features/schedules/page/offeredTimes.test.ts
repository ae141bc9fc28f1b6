/*
 * Checks the plain text calculations behind the time fields: which time is offered for a chosen
 * day, and where the end goes when the start moves.
 */
import { expect, test } from 'vitest';
import { endAfter, endMovedWith, lengthBetween, timeOnDay } from './offeredTimes.ts';

// At 08:10 the usual 09:00 is still ahead. At 12:10 it is over, so the next full hour is offered.
// After 23:10 that hour would be on the next day, so the day's last minute is used.
test.each([
  ['2026-03-28', '2026-03-28T08:10', '09:00'],
  ['2026-03-28', '2026-03-28T12:10', '13:00'],
  ['2026-03-28', '2026-03-28T23:10', '23:59'],
  ['2026-03-29', '2026-03-28T12:10', '09:00'],
])('for the day %s, chosen at %s, offers %s', (day, from, time) => {
  expect(timeOnDay(day, '09:00', from)).toBe(time);
});

// Only the day moves: from 28 March to 2 April is five days, so 29 March becomes 3 April and 01:00
// stays.
test.each([
  [
    'an end after midnight',
    '2026-03-29T01:00',
    '2026-03-28T23:00',
    '2026-04-02T23:00',
    '2026-04-03T01:00',
  ],
  ['an end without a time', '2026-03-28T', '2026-03-28T23:00', '2026-03-27T23:00', '2026-03-27T'],
  [
    'an end before the start stays',
    '2026-03-27T15:00',
    '2026-03-28T14:00',
    '2026-03-27T14:00',
    '2026-03-27T15:00',
  ],
  ['an empty end stays', '', '2026-03-28T23:00', '2026-04-02T23:00', ''],
  [
    'the end stays if the start is cleared',
    '2026-03-29T01:00',
    '2026-03-28T23:00',
    '',
    '2026-03-29T01:00',
  ],
])('moves the end to another day with the start: %s', (_, end, start, movedTo, moved) => {
  expect(endMovedWith(end, start, movedTo)).toBe(moved);
});

test.each([
  ['2026-03-28T23:00', '2026-03-29T00:30', '2026-04-02T10:30', '2026-04-02T12:00'],
  ['2026-03-28T', '2026-03-28T11:00', '2026-03-28T10:30', undefined],
  ['2026-03-28T10:00', '', '2026-03-28T10:30', undefined],
  ['2026-03-28T10:00', '2026-03-28T11:00', '2026-03-28T', undefined],
])(
  'with the length from %s to %s, an event that starts at %s ends at %s',
  (start, end, movedTo, moved) => {
    // A missing length passes through `endAfter` as NaN and gives undefined.
    expect(endAfter(movedTo, lengthBetween(start, end))).toBe(moved);
  },
);
