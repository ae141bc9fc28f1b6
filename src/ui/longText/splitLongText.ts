const sentenceEnd = /[。！？.!?\s]/u;
/** How many characters to search back from the maximum length for the end of a sentence or word. */
const longestRest = 200;

const isHighSurrogate = (unit: number) => unit >= 0xd800 && unit <= 0xdbff;

/** A piece that is longer than this ends between two paragraphs, if possible. */
const manyParagraphs = 10_000;

/** Returns where a piece of the text ends: after the last sentence or word near `end`, or at `end` if there is none. */
function partingPlace(text: string, start: number, end: number): number {
  const paragraphEnd = text.lastIndexOf('\n\n', end - 2) + 2;
  if (end - start > manyParagraphs && paragraphEnd > start + 2) return paragraphEnd;
  let remainingLength = 0;
  for (let place = end; place > start && remainingLength <= longestRest; remainingLength++) {
    if (sentenceEnd.test(text[place - 1]!)) return place;
    const isPair = place - 2 >= start && isHighSurrogate(text.charCodeAt(place - 2));
    place -= isPair ? 2 : 1;
  }
  return end;
}

/**
 * Splits a long text into pieces that a list can render one by one. Joined together, the pieces are the original text.
 */
export function splitLongText(text: string, limit = 2000): string[] {
  const pieces: string[] = [];
  for (let start = 0; start < text.length;) {
    let end = Math.min(text.length, start + Math.max(2, limit));
    if (end < text.length) {
      if (isHighSurrogate(text.charCodeAt(end - 1))) end--;
      end = partingPlace(text, start, end);
    }
    pieces.push(text.slice(start, end));
    start = end;
  }
  return pieces;
}
