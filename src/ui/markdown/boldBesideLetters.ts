const blankLine = /\n\s*\n/;
const punctuationAtAnEdge = /^\p{P}|\p{P}$/u;

/**
 * Whether words between pairs of asterisks are bold right beside a letter. Markdown expects blanks between words, which
 * Chinese and Japanese do not have, and leaves the asterisks of "**好。**" as they are.
 */
export const isBoldBesideLetters = (words: string): boolean =>
  punctuationAtAnEdge.test(words.trim()) && !blankLine.test(words);
