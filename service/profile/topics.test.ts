import { expect, test } from 'vitest';
import { topicOf } from './topics.ts';

test.each([
  ['大丈夫です', undefined],
  ['夫と話した', 'family_companionship'],
  ['정책 회의록', 'work_efficiency'],
  ['새 정책', undefined],
  ['책을 읽었다', 'film_reading'],
])('finds in %j the topic %s', (text, topic) => {
  expect(topicOf(text)).toBe(topic);
});
