/*
 * Checks pairs of raw and cleaned answers, including near misses that must stay, such as a name
 * broken over two lines, the tag-like word lively and an ordinary Markdown link.
 */
import { expect, test } from 'vitest';
import { cleanConferenceAnswer } from './cleanAnswer.ts';

test.each([
  ['She says [DATA|speakers: 2] so.', 'She says  so.'],
  ['Yes [DATA|x] .', 'Yes.'],
  ['[ 最近发言 ][ 1200 ms ] [Ada]Yes', 'Yes'],
  ['[1200ms][Ada\nGrace]', '[1200ms][Ada\nGrace]'],
  ['[当前场次嘉宾][本会议主题][所属大会日程][Current_Meeting]Yes', 'Yes'],
  ['<official kind="a">Yes</ live>, a <lively> one', 'Yes, a <lively> one'],
  ['根据当前提供的资料 ，没有。', '根据现有信息，没有。'],
  ['[1] and [a](https://a.example)', '[1] and [a](https://a.example)'],
])('cleans %j to %j', (answer, cleaned) => {
  expect(cleanConferenceAnswer(answer)).toBe(cleaned);
});
