const blankLine = /\n\s*\n/;
const punctuationAtAnEdge = /^\p{P}|\p{P}$/u;

/**
 * Whether `words` should be bold in a text such as "他说**好。**然后". Markdown leaves these asterisks as they are, because
 * it expects spaces around them. Chinese and Japanese have no spaces between words.
 */
export const isBoldBesideLetters = (words: string): boolean =>
  punctuationAtAnEdge.test(words.trim()) && !blankLine.test(words);
