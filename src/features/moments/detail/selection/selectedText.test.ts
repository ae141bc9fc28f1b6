import { expect, test } from 'vitest';
import { buttonPlace } from './selectedText.ts';

test.each([
  ['above the words', { left: 300, width: 100, top: 200, bottom: 220 }, { left: 350, top: 156 }],
  ['below them at the top', { left: 300, width: 100, top: 40, bottom: 60 }, { left: 350, top: 68 }],
  ['inside the window', { left: 0, width: 20, top: 200, bottom: 220 }, { left: 48, top: 156 }],
  ['on both sides', { left: 780, width: 20, top: 200, bottom: 220 }, { left: 752, top: 156 }],
])('the button stands %s', (_, bounds, place) => {
  expect(buttonPlace(bounds, 800)).toEqual(place);
});
