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

/** Whether two texts that come to stand side by side need a blank between them. */
export const needsBlank = (before: string, after: string): boolean =>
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

interface Place {
  start: number;
  end: number;
}

/** Where a place is after the text around it has changed; nothing where the change was in it. */
function placeAfter({ start, end }: Place, before: string, after: string): Place | undefined {
  if (after.startsWith(before.slice(0, end))) return { start, end };
  const shift = after.length - before.length;
  return after.endsWith(before.slice(start))
    ? { start: start + shift, end: end + shift }
    : undefined;
}

/**
 * Keeps a field in step with a text that grows and is revised. The user may type and move in between: what they wrote
 * stays, and the words that come later go to where they are.
 */
export class DictatedText {
  /** What of the dictation lies before the user's own changes, and is no longer revised. */
  #base = '';
  #applied = '';
  #range: Place;
  #last: FieldState;
  /** Where all that was dictated stands in the value that is known last, as long as nobody has written into it. */
  #words?: Place;
  #known: string;

  constructor(field: FieldState) {
    this.#range = { start: field.start, end: field.end };
    this.#last = field;
    this.#known = field.value;
  }

  /** Takes the whole dictation so far. Gives the field's new value and caret, unless nothing is to be written. */
  apply(
    text: string,
    field: FieldState,
    isFocused: boolean,
  ): { value: string; caret: number } | undefined {
    if (!text) return undefined;
    this.follow(field.value);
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
    // Words that the user has parted are no longer polished.
    const spoken = Math.min(words.length, piece.length);
    this.#words = this.#base ? undefined : { start: caret - spoken, end: caret };
    this.#known = value;
    this.#range = { start, end: caret + blankAfter.length };
    this.#last = { value, start: caret, end: caret };
    return { value, caret };
  }

  /** Notes what stands in the field now. */
  follow(value: string): void {
    this.#words = this.#words && placeAfter(this.#words, this.#known, value);
    this.#known = value;
  }

  /** Puts other words in place of those that were dictated, unless these have been changed. */
  replace(
    { value, end }: FieldState,
    before: string,
    after: string,
  ): { value: string; caret: number } | undefined {
    this.follow(value);
    const place = this.#words;
    if (!place || value.slice(place.start, place.end) !== before) return undefined;
    const newEnd = place.start + after.length;
    const caret = end > place.start ? Math.max(newEnd, end + newEnd - place.end) : end;
    const replaced = value.slice(0, place.start) + after + value.slice(place.end);
    this.#words = { start: place.start, end: newEnd };
    this.#known = replaced;
    return { value: replaced, caret };
  }
}
