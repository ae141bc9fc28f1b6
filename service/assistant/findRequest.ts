/**
 * Matches the beginning of a question that wants information. "Can you …?" and "When the van is back, …" begin requests
 * for an action, so they don't match.
 */
const question =
  /^\W*(?:(?:and|but|so|also|hi|hello|hey|ok|okay|well|by the way),? )*(?:who|whom|whose|what|which|where|why|how|(?:did|does|has|is|are|was|were)(?:n['’]t)?|(?:do|have|had)(?:n['’]t)? (?:i|we|you|they)|(?:will|won['’]t) (?!you\b)|when(?:['’]s| (?:do|did|does|has|have|had|is|are|was|were|will|can|should)))\b/i;

/** Matches words right before an action which say that the assistant shouldn't do it: "don't", "tell me who will". */
const notMeant = /(?:n['’]t|\b(?:not|never|who(?:['’]ll| \w+(?: to)?))) $/i;

/** Matches the end of a sentence. A full stop in "10.30" or after "Dr." or "a.m." doesn't count. */
export const sentenceEnd = /(?<!\b(?:Dr|Mrs?|Ms|Prof|St|[ap]\.m))[.!?](?:\s+|$)|\n/i;

/**
 * Returns the first match in a sentence that requests the action. A sentence like "Did we make an appointment?" doesn't
 * count.
 */
export function findRequest(text: string, pattern: RegExp): RegExpExecArray | undefined {
  function isRequest({ index }: RegExpExecArray) {
    const before = text.slice(0, index).split(sentenceEnd).at(-1)!;
    return !question.test(before) && !notMeant.test(before);
  }
  return [...text.matchAll(new RegExp(pattern, `${pattern.flags}g`))].find(isRequest);
}
