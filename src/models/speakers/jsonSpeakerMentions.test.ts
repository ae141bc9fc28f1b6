/*
 * These tests cover the path from a JSON pointer to the string it names, and then the rewriting
 * and annotation of mentions in such strings. The shared rule is all or nothing: one invalid
 * mention cancels the work on the whole document.
 */
import { expect, test } from 'vitest';
import {
  annotateJsonSpeakerText,
  parseJsonPointer,
  resolveJsonPointerString,
  rewriteJsonSpeakerMentions,
} from './jsonSpeakerMentions.ts';

const names = new Map([['a', 'Ann']]);
const at = (jsonPointer: string, length = 1) => ({
  jsonPointer,
  startOffset: 0,
  length,
  speakerId: 'a',
});
/**
 * The spaces matter: JSON.stringify would remove them, so a result that still has them is the
 * untouched input.
 */
const json = '{ "title": "X asks", "rows": [{ "a/b": "X" }, 7] }';

// "~01" must become "~1". Decoding "~0" before "~1" would turn it into "/".
test.each([
  ['', []],
  ['/a~1b/~01', ['a/b', '~1']],
  ['a', 'Invalid JSON pointer'],
  ['/~2', 'Invalid JSON pointer escape'],
])('parses the pointer %j', (pointer, tokens) => {
  if (Array.isArray(tokens)) expect(parseJsonPointer(pointer)).toEqual(tokens);
  else expect(() => parseJsonPointer(pointer)).toThrow(tokens);
});

// `length` is an own property of arrays, so only the index pattern refuses it. `toString` is
// inherited, so the own-property check refuses it.
test.each([
  ['/rows/01', 'does not exist'],
  ['/rows/-', 'does not exist'],
  ['/rows/length', 'does not exist'],
  ['/toString', 'does not exist'],
  ['/rows/1', 'does not target a string'],
])('finds no string at %s', (pointer, problem) => {
  expect(() => resolveJsonPointerString(JSON.parse(json), pointer)).toThrow(problem);
});

test('updates the names in all strings, or in none if a mention is invalid', () => {
  expect(rewriteJsonSpeakerMentions(json, [at('/title'), at('/rows/0/a~1b')], names)).toBe(
    '{"title":"Ann asks","rows":[{"a/b":"Ann"},7]}',
  );
  expect(rewriteJsonSpeakerMentions('"X"', [at('')], names)).toBe('"Ann"');
  expect(rewriteJsonSpeakerMentions(json, [], names)).toBe(json);
  // The second mention covers 2 bytes of a 1-byte string, so the valid change to the title is
  // dropped too.
  expect(rewriteJsonSpeakerMentions(json, [at('/title'), at('/rows/0/a~1b', 2)], names)).toBe(json);
});

test('returns the mentions of all strings, or none if a pointer is invalid', () => {
  expect(annotateJsonSpeakerText(json, [at('/title')], names).get('/title')?.text).toBe('X asks');
  expect(annotateJsonSpeakerText(json, [at('/title'), at('/gone')], names).size).toBe(0);
});
