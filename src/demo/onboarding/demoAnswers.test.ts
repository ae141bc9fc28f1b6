/*
 * Checks how missing answers limit the screens that a visitor can open, even if later screens were
 * already reached.
 */
import { expect, test } from 'vitest';
import { noAnswers, reachableScreens } from './demoAnswers.ts';

const named = { ...noAnswers, name: 'Lin' };
const working = { ...named, work: { occupation: 'Designer', industry: 'Press' } };

test.each([
  { when: 'no screen has been completed', furthest: 0, answers: noAnswers, reachable: 1 },
  { when: 'the name was deleted later', furthest: 4, answers: noAnswers, reachable: 1 },
  {
    when: 'the industry is blank',
    furthest: 5,
    answers: { ...working, work: { occupation: 'Designer', industry: ' ' } },
    reachable: 4,
  },
  { when: 'no topic is chosen', furthest: 6, answers: working, reachable: 5 },
  {
    when: 'all required answers are given',
    furthest: 6,
    answers: { ...working, topics: ['travel_life' as const] },
    reachable: 7,
  },
])('$reachable screens can be opened when $when', ({ furthest, answers, reachable }) => {
  // With a blank industry, the work screen at index 3 is the first without its answer. It can
  // still be opened itself, which makes 4 screens.
  expect(reachableScreens(furthest, answers)).toBe(reachable);
});
