/*
 * Checks how corrections in the sections of a summary are carried over to its introduction. Each
 * row holds the introduction, the section texts before and after the correction, and the
 * introduction that is expected. Several rows expect it unchanged, because the correction concerns
 * something that it doesn't say or can't be matched for certain.
 */
import { expect, test } from 'vitest';
import { correctedIntroduction } from './correctedIntroduction.ts';

const party = 'We celebrate on 3 March. Lena and Tom bake for 30 people.';

// A figure needs a matching neighbour unless it is the whole entry. `30` alone in a table cell may
// become `45`, but `30 minutes` must not change `30 people`.
test.each([
  [
    'a date',
    party,
    ['The party is on 3 March'],
    ['The party is on 4 March'],
    party.replace('3 M', '4 M'),
  ],
  ['a name', party, ['Lena orders flour'], ['Lina orders flour'], party.replace('Lena', 'Lina')],
  ['a figure in a table', party, ['Guests', '30'], ['Guests', '45'], party.replace('30', '45')],
  ['nothing that it does not say', party, ['Tom rings on Friday'], ['Tom rings on Monday'], party],
  ['nothing that was only added', party, ['Cake'], ['Cake', 'Balloons for 3 rooms'], party],
  [
    'not the same figure of something else',
    party,
    ['It takes 30 minutes', 'for 30 people'],
    ['It takes 45 minutes', 'for 30 people'],
    party,
  ],
  [
    'no name that another section still says',
    party,
    ['Tom pays', 'Tom drives'],
    ['Ann pays', 'Tom drives'],
    party,
  ],
  [
    'a negation',
    'They will move in May.',
    ['They will move soon'],
    ['They will not move soon'],
    'They will not move in May.',
  ],
  [
    'a Chinese time',
    '周六五点四十集合。下雨改期。',
    ['五点四十在地铁口集合'],
    ['六点四十在地铁口集合'],
    '周六六点四十集合。下雨改期。',
  ],
  [
    'a German date',
    'Wir feiern am 3. März. Danach kommt Lena.',
    ['Das Fest ist am 3. März'],
    ['Das Fest ist am 4. März'],
    'Wir feiern am 4. März. Danach kommt Lena.',
  ],
  [
    'no sentence that nobody can correct',
    party,
    ['On 3 March we celebrate', 'Lena and Tom bake'],
    ['On 3 March we celebrate', 'We buy all cakes from Hartley'],
    'We celebrate on 3 March.',
  ],
  [
    'a sentence that stands in both',
    'Okay, we begin.',
    ['Okay, we begin.', 'We dig'],
    ['We begin at nine.', 'We dig'],
    'We begin at nine.',
  ],
])('an introduction takes over %s', (_, introduction, before, now, expected) => {
  expect(correctedIntroduction(introduction, before, now)).toBe(expected);
});

test('what was said for hours keeps the words of an introduction', () => {
  // None of these 5000 sentences mentions Lena, Tom or baking, so they can't save the second
  // sentence of the introduction.
  const said = Array<string>(5000).fill('We will bring the boxes to the new workshop on Friday.');
  const correct = (...more: string[]) =>
    correctedIntroduction(party, ['Lena and Tom bake'], ['We buy cakes'], [...said, ...more]);
  expect(correct()).toBe('We celebrate on 3 March.');
  // One more spoken sentence contains all the words that the sections lost, so the introduction
  // keeps them.
  expect(correct('Lena and Tom, will you bake?')).toBe(party);
});
