/**
 * Matches a digit, or a letter of a script with spaces between its words. Chinese, Japanese and Korean texts have
 * formatting directly beside letters.
 */
export const spacedLetter = /[\p{sc=Latn}\p{sc=Grek}\d]/u;

/** Matches asterisks that are text and not formatting, as in "Kolleg*innen" and "30*40". */
const plainAsterisks = new RegExp(`(?<=${spacedLetter.source})\\*(?=${spacedLetter.source})`, 'gu');

const codeOrEscaped = /(`+)([^`][\s\S]*?)\1|\\([!-/:-@[-`{-~])/g;
const signs = /[!-/:-@[-`{-~]/g;

/** The first of the characters that replace escaped characters while formatting is removed from a text. */
const firstStandIn = 0xe000;
const standIns = /[\ue021-\ue07e]/g;

const standIn = (sign: string): string => String.fromCharCode(firstStandIn + sign.charCodeAt(0));

export const hideEscaped = (markdown: string): string =>
  markdown
    .replace(plainAsterisks, standIn)
    .replace(codeOrEscaped, (_found, ticks: string, code: string, sign?: string) =>
      sign ? standIn(sign) : ticks + code.replace(signs, standIn) + ticks,
    );

export const showEscaped = (text: string): string =>
  text.replace(standIns, (letter) => String.fromCharCode(letter.charCodeAt(0) - firstStandIn));
