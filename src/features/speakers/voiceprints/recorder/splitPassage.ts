/** Matches a sentence with its punctuation and a closing quotation mark. */
const sentence = /[^。！？.!?]+[。！？.!?]*[」”"]?/g;

/** Splits a text into lines with one sentence each, so that it is easy to read aloud. */
export function splitPassage(text: string): string[] {
  const lines = text.match(sentence) ?? [text];
  return lines.map((line) => line.trim()).filter(Boolean);
}
