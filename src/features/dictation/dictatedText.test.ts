import { expect, test } from 'vitest';
import { DictatedText, type FieldState, revertRefinedText } from './dictatedText.ts';

/** A field that shows what is written into it, and what the user does in between. */
function dictateInto(field: FieldState) {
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

test('each text takes the place of the one before, where the caret was', () => {
  const { say, field } = dictateInto(at('ab cd', 2));
  expect(say('hel')).toBe('abhel cd');
  expect(say('hello wor')).toBe('abhello wor cd');
  expect(say('Hello.')).toBe('abHello. cd');
  expect(field.start).toBe(8);
});

test('a selection is replaced', () => {
  expect(dictateInto(at('one two three', 4, 7)).say('2')).toBe('one 2 three');
});

test('what the user writes stays, and only the later words follow it', () => {
  const { say, field } = dictateInto(at('', 0));
  say('hello');
  Object.assign(field, at('hello!', 6));
  expect(say('hello world')).toBe('hello! world');
  expect(say('hello world again')).toBe('hello! world again');
});

test('later words go to where the user has moved, unless they left the field', () => {
  const { say, field } = dictateInto(at('x', 1));
  say('one');
  Object.assign(field, at('xone', 0));
  expect(say('one two', false)).toBe('xone two');
  Object.assign(field, at('xone two', 0));
  expect(say('one two three')).toBe(' threexone two');
});

test.each([
  ['Note: Hello world.', 'Note: hello world'],
  ['Hello world. Hello world.', 'Hello world. hello world'],
  ['hello', 'hello world'],
  ['Something else', 'Something else'],
])('with the spoken words back, "%s" reads "%s"', (value, reverted) => {
  expect(revertRefinedText(value, 'Hello world.', 'hello world')).toBe(reverted);
});
