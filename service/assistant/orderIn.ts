/** How a sentence begins that wants to know something. "Can you …?" and "When the van is back, …" want something done. */
const question =
  /^\W*(?:(?:and|but|so|also|hi|hello|hey|ok|okay|well|by the way),? )*(?:who|whom|whose|what|which|where|why|how|(?:did|does|has|is|are|was|were)(?:n['’]t)?|(?:do|have|had)(?:n['’]t)? (?:i|we|you|they)|(?:will|won['’]t) (?!you\b)|when(?:['’]s| (?:do|did|does|has|have|had|is|are|was|were|will|can|should)))\b/i;

/** What stands right before something that is not to be done, or that somebody else does: "don't", "tell me who will". */
const notMeant = /(?:n['’]t|\b(?:not|never|who(?:['’]ll| \w+(?: to)?))) $/i;

/** Matches the end of a sentence. A full stop is none within "10.30", nor after "Dr." or "a.m.". */
export const sentenceEnd = /(?<!\b(?:Dr|Mrs?|Ms|Prof|St|[ap]\.m))[.!?](?:\s+|$)|\n/i;

/** The first place where a text asks for something to be done, and not whether it was. */
export function orderIn(text: string, asked: RegExp): RegExpExecArray | undefined {
  function isOrder({ index }: RegExpExecArray) {
    const before = text.slice(0, index).split(sentenceEnd).at(-1)!;
    return !question.test(before) && !notMeant.test(before);
  }
  return [...text.matchAll(new RegExp(asked, `${asked.flags}g`))].find(isOrder);
}
