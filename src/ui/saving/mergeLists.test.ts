/*
 * Checks how two people's changes to one text are merged line by line. Each row names the case and
 * gives the text that both opened, this user's version, the other user's version and the expected
 * result, with `undefined` for a conflict. One test body runs all rows through `mergeLines`.
 */
import { expect, test } from 'vitest';
import { mergeLines } from './mergeLists.ts';

// The order of the two versions matters, because lines added in the same place come after those of
// the other user. So `9. mine` follows `9. others` and becomes `10.`, and the line below it gets
// one more space, as 10 has one digit more than 9. A list with gaps, such as 2 and 5, keeps its
// numbers, and so do dates.
test.each([
  [
    'other lines',
    'one\ntwo\nthree',
    'ONE\ntwo\nthree',
    'one\ntwo\nTHREE\nfour',
    'ONE\ntwo\nTHREE\nfour',
  ],
  ['neighbouring lines', 'one\ntwo', 'ONE\ntwo', 'one\nTWO', 'ONE\nTWO'],
  ['the beginning of a text', 'end', 'mine\nend', 'others\nend', 'others\nmine\nend'],
  [
    'different lines, one of which is deleted',
    'one\ntwo\nthree',
    'two\nthree',
    'one\ntwo\n3',
    'two\n3',
  ],
  [
    'several places',
    'one\n\ntwo\n\nthree',
    'ONE\n\ntwo\n\nTHREE',
    'one\n\n2\n\nthree',
    'ONE\n\n2\n\nTHREE',
  ],
  ['the end of a text', 'one', 'one\n\nmine', 'one\n\nothers', 'one\n\nothers\n\nmine'],
  [
    'the end of a list',
    '- one\n\nend',
    '- one\n- mine\n\nend',
    '- one\n- others\n\nend',
    '- one\n- others\n- mine\n\nend',
  ],
  [
    'the end of a numbered list',
    '8. one',
    '8. one\n9. mine\n   - more',
    '8. one\n9. others',
    '8. one\n9. others\n10. mine\n    - more',
  ],
  [
    'the end of a list with gaps in its numbers',
    '2. one\n5. two',
    '2. one\n5. two\n6. mine',
    '2. one\n5. two\n7. others',
    '2. one\n5. two\n7. others\n6. mine',
  ],
  [
    'dates',
    '1. Mai one\n\n1. 1. one',
    '1. Mai one\n2. Mai mine\n\n1. 1. one\n2. 1. mine',
    '1. Mai one\n2. Mai others\n\n1. 1. one\n2. 1. others',
    '1. Mai one\n2. Mai others\n2. Mai mine\n\n1. 1. one\n2. 1. others\n2. 1. mine',
  ],
  [
    'two paragraphs, and the end of one of them',
    'one\n\ntwo',
    'ONE  \nhalf\n\ntwo',
    'one\n\n2',
    'ONE  \nhalf\n\n2',
  ],
  [
    'the beginning, and the spaces at the end of a line',
    'one  \ntwo',
    'one\nTWO',
    'others\n\none  \ntwo',
    'others\n\none\nTWO',
  ],
  ['the same line in the same way', 'one\ntwo', 'ONE\ntwo', 'ONE\nTWO', 'ONE\nTWO'],
  ['the same line', 'one\ntwo', 'mine\ntwo', 'others\ntwo', undefined],
  ['a text until no line is left', 'one\ntwo', 'two', 'one', ''],
  ['a line that one of them has deleted', 'one\ntwo', 'one\nTWO', 'one', undefined],
])(
  'merges a text, or reports a conflict, when two people change %s',
  (_, opened, mine, others, merged) => {
    // `toBe` keeps '' and `undefined` apart: if each user deletes a different line, no line is
    // left, but that is no conflict.
    expect(mergeLines(opened, mine, others)).toBe(merged);
  },
);
