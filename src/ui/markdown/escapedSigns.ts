/** A sign that is to be read as it stands. In code, a backslash says nothing but itself. */
const codeOrEscaped = /(`+)[^`][\s\S]*?\1|\\([!-/:-@[-`{-~])/g;

/** Letters that no text has stand in for such signs: what takes Markdown out of a text passes them over. */
const firstStandIn = 0xe000;
const standIns = /[\ue021-\ue07e]/g;

export const hideEscaped = (markdown: string): string =>
  markdown.replace(codeOrEscaped, (found, _ticks, sign?: string) =>
    sign ? String.fromCharCode(firstStandIn + sign.charCodeAt(0)) : found,
  );

export const showEscaped = (text: string): string =>
  text.replace(standIns, (letter) => String.fromCharCode(letter.charCodeAt(0) - firstStandIn));
