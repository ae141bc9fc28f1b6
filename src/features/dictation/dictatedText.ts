import { clamp } from '#base/clamp.ts';
import { unspaced } from '#base/unspaced.ts';

/** What a field holds, and where the caret or the selection stands. */
export interface FieldState {
  value: string;
  start: number;
  end: number;
}

/** What a dictated text says beyond the part that was written already. */
export const dictatedSuffix = (text: string, written: string): string =>
  [...text].slice([...written].length).join('');

const endsWord = /[\p{L}\p{M}\p{N}.,;:!?…)\]%"”»]$/u;
const beginsWord = /^[\p{L}\p{N}(["“«¿¡]/u;

const needsBlank = (before: string, after: string): boolean =>
  endsWord.test(before) &&
  beginsWord.test(after) &&
  !unspaced.test([...before].at(-1)! + [...after][0]!);

/** The words with the blanks that part them from what stands around them. */
function spaced(before: string, words: string, after: string) {
  const piece = /\S$/.test(before) ? words : words.trimStart();
  return {
    piece: needsBlank(before, piece) ? ` ${piece}` : piece,
    blankAfter: needsBlank(piece, after) ? ' ' : '',
  };
}

/**
 * Keeps a field in step with a text that grows and is revised. The user may type and move in between: what they wrote
 * stays, and the words that come later go to where they are.
 */
export class DictatedText {
  /** What of the dictation lies before the user's own changes, and is no longer revised. */
  #base = '';
  #applied = '';
  #range: { start: number; end: number };
  #last: FieldState;

  constructor(field: FieldState) {
    this.#range = { start: field.start, end: field.end };
    this.#last = field;
  }

  /** Takes the whole dictation so far. Gives the field's new value and caret, unless nothing is to be written. */
  apply(
    text: string,
    field: FieldState,
    isFocused: boolean,
  ): { value: string; caret: number } | undefined {
    if (!text) return undefined;
    const hasMoved = field.start !== this.#last.start || field.end !== this.#last.end;
    if (field.value !== this.#last.value || (isFocused && hasMoved)) {
      this.#base = this.#applied;
      this.#range = { start: field.start, end: field.end };
    }
    const words = dictatedSuffix(text, this.#base);
    this.#applied = text;
    if (!words) {
      this.#last = field;
      return undefined;
    }
    const start = Math.min(this.#range.start, field.value.length);
    const end = clamp(this.#range.end, start, field.value.length);
    const before = field.value.slice(0, start);
    const after = field.value.slice(end);
    const { piece, blankAfter } = spaced(before, words, after);
    const caret = start + piece.length;
    const value = before + piece + blankAfter + after;
    this.#range = { start, end: caret + blankAfter.length };
    this.#last = { value, start: caret, end: caret };
    return { value, caret };
  }
}

/** The field with polished words in place of the spoken ones, unless these no longer stand together there. */
export function polishText({ value, end }: FieldState, raw: string, refined: string) {
  const place = value.lastIndexOf(raw);
  if (place < 0) return undefined;
  const polished = value.slice(0, place) + refined + value.slice(place + raw.length);
  const shifted = Math.max(place + refined.length, end + refined.length - raw.length);
  return { value: polished, caret: end > place ? shifted : end };
}

/** The value with the words as they were spoken, in place of the polished ones. */
export function revertRefinedText(value: string, refined: string, raw: string): string {
  const place = value.lastIndexOf(refined);
  if (place >= 0) return value.slice(0, place) + raw + value.slice(place + refined.length);
  return raw.startsWith(value) ? raw : value;
}
