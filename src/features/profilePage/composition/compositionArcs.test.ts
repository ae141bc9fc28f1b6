/*
 * Checks the order of the displayed shares and the angles of the arcs.
 */
import { expect, test } from 'vitest';
import { displayShares, layoutCompositionArcs, type FunctionShare } from './compositionArcs.ts';

const share = (name: FunctionShare['function'], percent: number): FunctionShare => ({
  function: name,
  percent,
  duration_ms: 0,
});

test('sorts the functions by share, and equal shares in a fixed order', () => {
  const shares = [
    share('exploration', 40),
    share('information_organization', 40),
    share('decision', 20),
  ];
  expect(displayShares(shares).map(({ function: name }) => name)).toEqual([
    'information_organization',
    'exploration',
    'decision',
    'action',
    'relationship_emotion',
  ]);
});

// Each end gives up about 8.13 degrees, so a full ring runs from -90 + 8.13 to 270 - 8.13. The 1%
// share spans only 266.4 to 270, so it gets 0.2 degrees around its middle, 268.2.
test.each([
  ['a full ring for a single share', [100], [[-81.87, 261.87]]],
  [
    'a short arc for a very small share',
    [99, 1],
    [
      [-81.87, 258.27],
      [268.1, 268.3],
    ],
  ],
  ['no arcs if all shares are 0', [0, 0], []],
])('draws %s', (_, percents, arcs) => {
  const shares = percents.map((percent) => share('action', percent));
  const drawn = layoutCompositionArcs(shares).map(({ from, to }) => [from, to]);
  expect(drawn).toEqual(arcs.map((ends) => ends.map((angle) => expect.closeTo(angle, 1))));
});
