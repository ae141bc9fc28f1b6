/*
 * Checks the two pure steps of mentioning a moment: finding the query before the caret, and
 * choosing and ordering the moments to offer.
 */
import { expect, test } from 'vitest';
import type { Moment } from '#models/moments/moment.ts';
import { mentionMatches } from './mentionMatches.ts';
import { mentionQueryAt } from './mentionQuery.ts';

test.each([
  ['see @', ''],
  ['see @spring  tide ', 'spring  tide'],
  ['（@潮汐', '潮汐'],
  ['＠潮汐', '潮汐'],
  ['sam@example', undefined],
  ['https://host/@sam', undefined],
  ['@@', undefined],
  ['@spring\ntide', undefined],
  ['@one @two', 'two'],
])('for the text %j, searches for %j', (text, query) => {
  // The added text lies after the caret, so it must not get into the query.
  expect(mentionQueryAt(`${text}, later`, text.length)?.query).toBe(query);
  // A selected range has no single caret, so it never gives a mention.
  expect(mentionQueryAt(text, 0, text.length)).toBeUndefined();
});

const moment = (id: number, title: string, more: Partial<Moment> = {}): Moment => ({
  id,
  title,
  type: 'conversation',
  status: 'done',
  processing_generation: 1,
  realtime_finalization_accepted: false,
  transcript_revision: 0,
  transcript_user_edited: false,
  ...more,
});

test('offers each matching moment once, with the data that the service has returned', () => {
  const known = [
    moment(1, 'Tides', { status: 'processing' }),
    moment(2, 'Spring ＴＩＤＥ'),
    moment(3, 'Neap'),
    moment(4, 'A note on tides', { type: 'note', status: 'uploaded' }),
  ];
  // Id 2 is also known. In the map by id, the later entry replaces the value but keeps the place,
  // so the renamed moment stays first.
  const found = [moment(5, 'Moon'), moment(2, 'Spring tide, renamed')];
  const offered = mentionMatches(known, 'tide', found).map(({ title }) => title);
  expect(offered).toEqual(['Spring tide, renamed', 'A note on tides', 'Moon']);
});

test('offers a moment with a matching title before newer ones that match only in their summary', () => {
  const mentions = Array.from({ length: 20 }, (_, id) =>
    moment(id + 10, 'Moon', { summary: 'Of tides' }),
  );
  // All 21 known moments match, but only 20 are kept, the title match first. Found moments are
  // added after that limit, so `Tide 1` comes last.
  const offered = mentionMatches([...mentions, moment(1, 'Tides')], 'tide', [moment(2, 'Tide 1')]);
  expect([offered[0], offered.at(-1)].map((each) => each?.title)).toEqual(['Tides', 'Tide 1']);
});
