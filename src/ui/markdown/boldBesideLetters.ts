const blankLine = /\n\s*\n/;
const punctuationAtAnEdge = /^\p{P}|\p{P}$/u;

/**
 * Whether `words` should be bold in a text such as "他说**好。**然后". Markdown expects spaces around the asterisks, but
 * Chinese and Japanese have none.
 */
export const isBoldBesideLetters = (words: string): boolean =>
  punctuationAtAnEdge.test(words.trim()) && !blankLine.test(words);
