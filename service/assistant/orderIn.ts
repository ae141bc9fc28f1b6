/** How a sentence begins that wants to know something. "Can you …?" and "When the van is back, …" want something done. */
const question =
  /^\W*(?:(?:and|but|so) )?(?:who|whose|what|which|where|why|how|did|does|has|is|are|was|were|(?:do|have|had) (?:i|we|you|they|the)|will (?!you\b)|when (?:do|did|does|has|have|had|is|are|was|were|will|can|should))\b/i;

const sentenceEnd = /[.!?]\s+|\n/;

/** The first place where a text asks for something to be done, and not whether it was. */
export function orderIn(text: string, asked: RegExp): RegExpExecArray | undefined {
  const isOrder = ({ index }: RegExpExecArray) =>
    !question.test(text.slice(0, index).split(sentenceEnd).at(-1)! + text.slice(index));
  return [...text.matchAll(new RegExp(asked, `${asked.flags}g`))].find(isOrder);
}
