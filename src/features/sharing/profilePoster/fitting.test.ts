/*
 * Checks widths at the limit: six Chinese characters fit into twelve places, but eleven leave room
 * for five.
 */
import { expect, test } from 'vitest';
import { fitting } from './fitting.ts';

test.each([
  ['Tides', 5, 'Tides'],
  ['Tides and mud', 6, 'Tides…'],
  ['爱追问的水獭', 12, '爱追问的水獭'],
  ['爱追问的水獭', 11, '爱追问的水…'],
  ['🦦🦦🦦', 2, '🦦🦦…'],
])('shortens %s to a width of %i as %s', (text, room, expected) => {
  expect(fitting(text, room)).toBe(expected);
});
