import type { FieldChange, FieldState } from './fieldState.ts';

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

/** Finds dictated words again after the user has changed the text around them, so that they can be replaced. */
export class TrackedWords {
  #text: string;
  /** Undefined after the user has changed the words. */
  #place?: Place;

  /** `text` is the whole text of the field. */
  constructor(text: string, place: Place) {
    this.#text = text;
    this.#place = place;
  }

  /** Call this after each change of the field. */
  follow(text: string): void {
    this.#place &&= placeAfter(this.#place, this.#text, text);
    this.#text = text;
  }

  /**
   * Replaces the words, for example with polished ones. Returns the field's new value and caret, or undefined if the
   * user has changed the words.
   */
  replace({ value, end }: FieldState, before: string, after: string): FieldChange | undefined {
    this.follow(value);
    const place = this.#place;
    if (!place || value.slice(place.start, place.end) !== before) return undefined;
    const newEnd = place.start + after.length;
    const caret = end > place.start ? Math.max(newEnd, end + newEnd - place.end) : end;
    this.#text = value.slice(0, place.start) + after + value.slice(place.end);
    this.#place = { start: place.start, end: newEnd };
    return { value: this.#text, caret };
  }
}
