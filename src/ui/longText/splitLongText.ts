const sentenceEnd = /[。！？.!?\s]/u;
/** How far back from the end of a piece a better place to part the text is looked for, in characters. */
const longestRest = 200;

const isHighSurrogate = (unit: number) => unit >= 0xd800 && unit <= 0xdbff;

/** A piece of many paragraphs ends with one of them. */
const manyParagraphs = 10_000;

/** Just behind the last sentence or word that ends near the end of the piece, else the end itself. */
function partingPlace(text: string, start: number, end: number): number {
  const paragraphEnd = text.lastIndexOf('\n\n', end - 2) + 2;
  if (end - start > manyParagraphs && paragraphEnd > start + 2) return paragraphEnd;
  let rest = 0;
  for (let place = end; place > start && rest <= longestRest; rest++) {
    if (sentenceEnd.test(text[place - 1]!)) return place;
    const isPair = place - 2 >= start && isHighSurrogate(text.charCodeAt(place - 2));
    place -= isPair ? 2 : 1;
  }
  return end;
}

/** Cuts a long text into pieces that a list can draw one by one. Joined, they give the text back. */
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
