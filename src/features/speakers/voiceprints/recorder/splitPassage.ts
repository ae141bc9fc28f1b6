/** A sentence with its marks, and the quotation mark that closes it. */
const sentence = /[^。！？.!?]+[。！？.!?]*[」”"]?/g;

/** The lines in which a text is shown to be read aloud. */
export function splitPassage(text: string): string[] {
  const lines = text.match(sentence) ?? [text];
  return lines.map((line) => line.trim()).filter(Boolean);
}
