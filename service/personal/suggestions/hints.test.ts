import { expect, test } from 'vitest';
import { hintsIn } from './hints.ts';

test.each([
  ['My friend Ann Lee moved.', true, ['relation']],
  ['Mara is Idris’s sister.', true, ['relationEdge']],
  ['I will water the plants.', true, ['todo']],
  ['I will water the plants.', false, []],
  ['I’ll see the dentist tomorrow at 10.', true, ['scheduleEvent']],
  ['Let us meet tomorrow at 3 pm.', true, ['scheduleEvent']],
  ['My goal is to swim every week.', true, ['goal']],
  ['We move to Mill Lane on Friday, says Ruth.', true, ['hotword']],
  ['Please call Mrs. Keller.', true, []],
])('“%s” (by the user: %s) hints at %j', (line, isOwn, kinds) => {
  expect(hintsIn(line, isOwn, ['Ruth']).map((hint) => hint.case)).toEqual(kinds);
});
