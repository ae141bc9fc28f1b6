import { unspaced } from '#base/unspaced.ts';
import type { FieldChange, FieldState } from './fieldState.ts';
import { TrackedWords } from './trackedWords.ts';

/** Returns `text` without its first part, which has the length of `written`. */
export const dictatedSuffix = (text: string, written: string): string =>
  [...text].slice([...written].length).join('');

const endsWord = /[\p{L}\p{M}\p{N}.,;:!?…)\]%"”»]$/u;
const beginsWord = /^[\p{L}\p{N}(["“«¿¡]/u;

/** Whether two adjacent texts need a space between them. */
export const needsBlank = (before: string, after: string): boolean =>
  endsWord.test(before) &&
  beginsWord.test(after) &&
  !unspaced.test([...before].at(-1)! + [...after][0]!);

/** Returns the words with a space before them if needed, and the space that has to follow them. */
function spaced(before: string, words: string, after: string) {
  const piece = /\S$/.test(before) ? words : words.trimStart();
  return {
    piece: needsBlank(before, piece) ? ` ${piece}` : piece,
    blankAfter: needsBlank(piece, after) ? ' ' : '',
  };
}

interface DictatedChange extends FieldChange {
  /** Undefined if the user has typed in the middle of the dictation. Its words can't be replaced as a whole then. */
  words?: TrackedWords;
}

/**
 * Writes a dictated text into a field while the service still revises the text. The user may type and move the caret at
 * the same time.
 */
export class DictatedText {
  /** The whole dictation so far. */
  #text = '';
  /** The beginning of the dictation that is no longer revised, because the user has changed the field after it. */
  #settled = '';
  /** The field after the last change. */
  #field: FieldState;
  /** The part of the field that the next words replace. */
  #place: Pick<FieldState, 'start' | 'end'>;

  constructor(field: FieldState) {
    this.#field = field;
    this.#place = field;
  }

  /** Takes the whole dictation so far. Returns undefined if the field stays as it is. */
  apply(text: string, field: FieldState, isFocused: boolean): DictatedChange | undefined {
    if (!text) return undefined;
    if (this.#hasUserChanged(field, isFocused)) {
      this.#settled = this.#text;
      this.#field = field;
      this.#place = field;
    }
    this.#text = text;
    const words = dictatedSuffix(text, this.#settled);
    return words ? this.#write(words, field.value) : undefined;
  }

  #hasUserChanged({ value, start, end }: FieldState, isFocused: boolean): boolean {
    const { value: lastValue, start: knownStart, end: knownEnd } = this.#field;
    // In a field without the focus, the browser moves the caret to the end after each write.
    return value !== lastValue || (isFocused && (start !== knownStart || end !== knownEnd));
  }

  #write(words: string, text: string): DictatedChange {
    const before = text.slice(0, this.#place.start);
    const after = text.slice(this.#place.end);
    const { piece, blankAfter } = spaced(before, words, after);
    const value = before + piece + blankAfter + after;
    const caret = before.length + piece.length;
    this.#field = { value, start: caret, end: caret };
    this.#place = { start: before.length, end: caret + blankAfter.length };
    if (this.#settled) return { value, caret };
    const start = caret - Math.min(words.length, piece.length);
    return { value, caret, words: new TrackedWords(value, { start, end: caret }) };
  }
}
