import { expect, test } from 'vitest';
import { tabForKey } from './segmentedKeys.ts';

const tabs = ['a', 'b', 'c'].map((value) => ({ value }));

test.each([
  ['ArrowRight', 'b'],
  ['ArrowLeft', 'c'],
  ['Home', 'a'],
])('if no tab is selected, %s selects tab %s', (key, value) => {
  expect(tabForKey(key, tabs, 'none')?.value).toBe(value);
});
