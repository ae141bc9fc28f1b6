/** Replaces characters in a text, so that the Markdown writer doesn't escape them. */
export type Hide = (text: string) => string;

/** Match special characters in places where Markdown usually reads them as text. */
const harmless = [
  /&(?!#?\w+;)/g,
  /<(?![a-z/!?])/gi,
  /(?<=\S.*)>/g,
  /(?<=[\p{L}\p{N}])_+(?=[\p{L}\p{N}])/gu,
  /(?<=\S[^\S\n]+)[*~_](?=\s)/g,
  /(?<=\S.*)\[[^[\]\\`*_~&<^]*\](?![([:])/g,
  /(?<=\])\(|:(?=\/)|(?<=www)\.|@/gi,
];

/** Match characters that begin a list, heading or paragraph. Inside a single paragraph, they are text. */
const beginnings = [/^(?:[#+=>-]|\d+[.)])/gm, /\n{2,}/g];

const special = '&<>_*~[]\\(:.@#+=-)\n`!';
/** Special characters are replaced with code points that Unicode reserves, and that never occur in a text. */
const firstStandIn = 0xfdd0;
const standIns = /[\ufdd0-\ufdef]/g;

function hidden(character: string): string {
  const index = special.indexOf(character);
  return index < 0 ? character : String.fromCharCode(firstStandIn + index);
}

const hideAll =
  (expressions: RegExp[]): Hide =>
  (text) =>
    expressions.reduce(
      (rest, each) => rest.replace(each, (found) => Array.from(found, hidden).join('')),
      text,
    );

/** Replaces all special characters. Only for text that isn't read as Markdown again. */
export const hideSpecial: Hide = (text) => Array.from(text, hidden).join('');
export const hideHarmless = hideAll(harmless);
export const hideInStatement = hideAll([...beginnings, ...harmless]);

export const showHidden: Hide = (text) =>
  text.replaceAll(standIns, (each) => special[each.charCodeAt(0) - firstStandIn]!);
