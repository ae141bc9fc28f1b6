/*
 * Checks how a transcript that is still being revised is merged into a text field while the user
 * edits the same field. `dictateInto` plays the browser: it passes each transcript to `apply` and
 * writes the returned value and caret back into one shared `field`, which a test can alter to act
 * as the user. `polish` goes a step further and uses the `words` of the first change to swap the
 * dictated text for its polished form.
 */
import { expect, test } from 'vitest';
import { DictatedText } from './dictatedText.ts';
import type { FieldState } from './fieldState.ts';

/** Dictates into a simulated text field. A test may change `field` between two calls of `say`, as a user would. */
function dictateInto(field: FieldState) {
  // `DictatedText` keeps the state it is given and compares later ones with it. Without the copy,
  // a test's change of `field` before the first `say` would alter both sides of that comparison
  // and go unnoticed.
  const text = new DictatedText({ ...field });
  return {
    field,
    say(words: string, isFocused = true) {
      const change = text.apply(words, { ...field }, isFocused);
      if (change)
        Object.assign(field, { value: change.value, start: change.caret, end: change.caret });
      return field.value;
    },
  };
}
const at = (value: string, start: number, end = start): FieldState => ({ value, start, end });

test('replaces the previous text of the dictation at the caret', () => {
  const { say, field } = dictateInto(at('ab cd', 2));
  expect(say('hel')).toBe('ab hel cd');
  expect(say('hello wor')).toBe('ab hello wor cd');
  expect(say('Hello.')).toBe('ab Hello. cd');
  // The caret belongs right after the dictated words: "ab" and " Hello." make 2 + 7 = 9, before
  // the space that was already there.
  expect(field.start).toBe(9);
});

test.each([
  [at('One.', 4), 'Two', 'One. Two'],
  [at('l’', 2), 'eau', 'l’eau'],
  [at('(', 1), 'yes', '(yes'],
  [at('Hi there', 3), 'you', 'Hi you there'],
  [at('我们', 2), '开会', '我们开会'],
  [at('안녕', 2), '여러분', '안녕 여러분'],
])(
  'puts spaces around dictated words where their language needs them: %o',
  (field, words, value) => {
    expect(dictateInto(field).say(words)).toBe(value);
  },
);

test('replaces the selected text', () => {
  expect(dictateInto(at('one two three', 4, 7)).say('2')).toBe('one 2 three');
});

test('keeps what the user types, and puts only later words after it', () => {
  const { say, field } = dictateInto(at('', 0));
  say('hello');
  // The new value makes "hello" settled, so the next transcript adds only " world", after the
  // exclamation mark.
  Object.assign(field, at('hello!', 6));
  expect(say('hello world')).toBe('hello! world');
  expect(say('hello world again')).toBe('hello! world again');
});

test('continues where the user has moved the caret, unless the field has lost the focus', () => {
  const { say, field } = dictateInto(at('x', 1));
  say('one');
  Object.assign(field, at('x one', 0));
  // The caret at 0 is ignored here because the field has no focus, so "one two" still replaces
  // "one".
  expect(say('one two', false)).toBe('x one two');
  Object.assign(field, at('x one two', 0));
  expect(say('one two three')).toBe('three x one two');
});

/**
 * Dictates "hello world" into `beginning`, lets the user change the text to `field`, and then inserts the polished
 * words.
 */
function polish(beginning: FieldState, field: FieldState) {
  // The same state is passed twice, so it counts as unchanged by the user. Nothing is settled
  // then, and `words` is defined.
  const { words } = new DictatedText(beginning).apply('hello world', beginning, true)!;
  return { words, change: words!.replace(field, 'hello world', 'Hello, world.') };
}
test.each([
  ['at their end', at('Note:', 5), at('Note: hello world', 17), at('Note: Hello, world.', 19)],
  ['before them', at('Note:', 5), at('Note: hello world', 2), at('Note: Hello, world.', 2)],
  [
    'in text after them',
    at('', 0),
    at('hello world and more', 16),
    at('Hello, world. and more', 18),
  ],
  [
    'after a copy of the same words',
    at('', 0),
    at('hello world hello world', 23),
    at('Hello, world. hello world', 25),
  ],
  [
    'at their end, with new text before them',
    at('', 0),
    at('Oh, hello world', 15),
    at('Oh, Hello, world.', 17),
  ],
])(
  'replaces the dictated words with polished ones when the caret is %s',
  (_, beginning, field, polished) => {
    const { words, change } = polish(beginning, field);
    expect(change).toEqual({ value: polished.value, caret: polished.end });
    // Swapping back works only if the tracked place has moved to the new end of the polished
    // words.
    const back = words!.replace(polished, 'Hello, world.', 'hello world');
    expect(back?.value).toBe(field.value);
  },
);

test('does not polish dictated words that the user has changed, nor the same words elsewhere', () => {
  expect(polish(at('', 0), at('hello, my world', 15)).change).toBeUndefined();
  // The dictated copy was at 12 to 23 and has lost its last word. The intact copy at the start
  // must not be taken for it.
  expect(polish(at('hello world ', 12), at('hello world hello', 17)).change).toBeUndefined();
});
