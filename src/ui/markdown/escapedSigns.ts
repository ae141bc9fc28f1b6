/** What is to be read as it stands: a sign behind a backslash, one that multiplies, and all signs in code. */
const codeOrEscaped = /(`+)([^`][\s\S]*?)\1|(?:\\|(?<=\d)(?=\*\d))([!-/:-@[-`{-~])/g;
const signs = /[!-/:-@[-`{-~]/g;

/** Letters that no text has stand in for such signs: what takes Markdown out of a text passes them over. */
const firstStandIn = 0xe000;
const standIns = /[\ue021-\ue07e]/g;

const standIn = (sign: string): string => String.fromCharCode(firstStandIn + sign.charCodeAt(0));

export const hideEscaped = (markdown: string): string =>
  markdown.replace(codeOrEscaped, (_found, ticks: string, code: string, sign?: string) =>
    sign ? standIn(sign) : ticks + code.replace(signs, standIn) + ticks,
  );

export const showEscaped = (text: string): string =>
  text.replace(standIns, (letter) => String.fromCharCode(letter.charCodeAt(0) - firstStandIn));
