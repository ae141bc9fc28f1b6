const blankLine = /\n\s*\n/;
const punctuationAtAnEdge = /^\p{P}|\p{P}$/u;

/**
 * Whether words between double asterisks should be bold although a letter is directly next to the asterisks. Markdown
 * leaves the asterisks of "他说**好。**然后" as they are, because it expects spaces around them, but Chinese and Japanese
 * have no spaces between words.
 */
export const isBoldBesideLetters = (words: string): boolean =>
  punctuationAtAnEdge.test(words.trim()) && !blankLine.test(words);
