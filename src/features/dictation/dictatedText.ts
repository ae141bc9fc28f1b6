import { clamp } from '#base/clamp.ts';
import { unspaced } from '#base/unspaced.ts';

/** Text of a field, and its selection. `start` equals `end` if only the caret is there. */
export interface FieldState {
  value: string;
  start: number;
  end: number;
}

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

interface Place {
  start: number;
  end: number;
}

/**
 * Returns the new position of a part of the text after the text around it has changed, or undefined if the part itself
 * has changed.
 */
function placeAfter({ start, end }: Place, before: string, after: string): Place | undefined {
  if (after.startsWith(before.slice(0, end))) return { start, end };
  const shift = after.length - before.length;
  return after.endsWith(before.slice(start))
    ? { start: start + shift, end: end + shift }
    : undefined;
}

/**
 * Writes a dictated text into a field while the service still revises the text. The user may type and move the caret at
 * the same time.
 */
export class DictatedText {
  /** Dictated text that was written before the user's last change. This part is no longer revised. */
  #base = '';
  #applied = '';
  #range: Place;
  #last: FieldState;
  /** Where the dictated text is in `#known`. Undefined after the user has changed or split the dictated text. */
  #words?: Place;
  #known: string;

  constructor(field: FieldState) {
    this.#range = { start: field.start, end: field.end };
    this.#last = field;
    this.#known = field.value;
  }

  /**
   * Takes the whole dictation so far. Returns the field's new value and caret, or undefined if nothing has to be
   * written.
   */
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
    // If the user has typed in the middle of the dictation, its words can't be polished later.
    const spoken = Math.min(words.length, piece.length);
    this.#words = this.#base ? undefined : { start: caret - spoken, end: caret };
    this.#known = value;
    this.#range = { start, end: caret + blankAfter.length };
    this.#last = { value, start: caret, end: caret };
    return { value, caret };
  }

  /** Updates the place of the dictated text after the field has changed. */
  follow(value: string): void {
    this.#words = this.#words && placeAfter(this.#words, this.#known, value);
    this.#known = value;
  }

  /**
   * Replaces the dictated words, for example with polished ones. Returns undefined if the user has changed the words.
   */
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
