/*
 * Checks how topics become rows and how terms become positioned bubbles. The layout is compared by
 * geometric rules rather than by fixed coordinates, except for the first bubble.
 */
import { expect, test } from 'vitest';
import type { AttentionTopic, RecentAttentionTopic } from '#features/profile/attention.ts';
import { fitAttentionBubbles, layoutAttentionBubbles } from './bubbleLayout.ts';
import { attentionFocusRows } from './focusRows.ts';

const topic = (id: AttentionTopic, share_percent: number, rank_change?: number) =>
  ({ topic: id, name: id, share_percent, rank_change }) as RecentAttentionTopic;

// The largest share is 40, so 20 gives a bar of 0.5. For `travel_life`, the given trend overrides
// the one from its rank change of -1.
test('scales the bars to the largest share, and returns the trend of each topic', () => {
  const topics = [
    topic('work_efficiency', 40, 2),
    topic('travel_life', 20, -1),
    topic('sports_health', 0, 0),
    topic('film_reading', 0),
  ];
  const trends = { travel_life: 'new' } as const;
  expect(attentionFocusRows(topics, [], [], trends)).toMatchObject([
    { bar: 1, share: 40, trend: 'up' },
    { bar: 0.5, trend: 'new' },
    { bar: 0, share: 0, trend: 'flat' },
    { trend: undefined },
  ]);
  // With a largest share of 0, the bar must be 0 and not the NaN of 0 / 0.
  expect(attentionFocusRows([topic('work_efficiency', 0)], [])[0]!.bar).toBe(0);
});

test('returns the topics that the user has declared if there are no recent ones', () => {
  const presets = (['work_efficiency', 'travel_life'] as const).map((id) => ({
    topic: id,
    label: id,
    keywords: ['word'],
  }));
  expect(attentionFocusRows([], presets, ['travel_life'])).toEqual([
    { id: 'travel_life', name: 'travel_life', bar: 0 },
  ]);
  // An empty list of declared topics turns the filter off, so both presets are returned.
  expect(attentionFocusRows([], presets)).toHaveLength(2);
});

const canvas = { width: 600, height: 300, seed: 'travel' };
/**
 * Has more terms than the limit of 15, with one to four wide characters each, so that the bubbles
 * differ in size.
 */
const terms = Array.from({ length: 20 }, (_, index) => ({
  term: `${'词'.repeat(1 + (index % 4))}${index}`,
  weight: 20 - index,
  mention_count: 1,
}));

test('places bubbles without overlaps, the heaviest in the middle, and the same terms always in the same way', () => {
  const bubbles = layoutAttentionBubbles(terms, canvas);
  // The heaviest term has the relative weight 1, which gives the font size 13.5 + 4.5 = 18.
  expect(bubbles[0]).toMatchObject({ x: 300, y: 150, fontSize: 18 });
  expect(bubbles.length).toBeGreaterThan(3);
  expect(bubbles.length).toBeLessThanOrEqual(15);
  for (const [index, one] of bubbles.entries()) {
    expect(one.y - one.radius).toBeGreaterThanOrEqual(6);
    for (const other of bubbles.slice(index + 1)) {
      // Dividing by the larger aspect turns the ellipses into shapes no wider than circles, so
      // their radii can be compared with the distance.
      const across = (one.x - other.x) / Math.max(one.aspect, other.aspect);
      expect(Math.hypot(across, one.y - other.y)).toBeGreaterThanOrEqual(one.radius + other.radius);
    }
  }
  expect(layoutAttentionBubbles(terms, canvas)).toEqual(bubbles);
  const fitted = fitAttentionBubbles(bubbles.slice(0, 1), 300);
  // A margin of 12 remains above and below the bubble, hence 24.
  expect(fitted.height).toBeCloseTo(bubbles[0]!.radius * 2 + 24);
});
