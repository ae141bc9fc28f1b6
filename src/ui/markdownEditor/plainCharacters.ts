/** Hides characters of a text from whoever would escape them. */
export type Hide = (text: string) => string;

/** Special characters that Markdown mostly reads as themselves in the place where they stand. */
const harmless = [
  /&(?!#?\w+;)/g,
  /<(?![a-z/!?])/gi,
  /(?<=\S.*)>/g,
  /(?<=[\p{L}\p{N}])_+(?=[\p{L}\p{N}])/gu,
  /(?<=\S[^\S\n]+)[*~_](?=\s)/g,
  /(?<=\S.*)\[[^[\]\\`*_~&<^]*\](?![([:])/g,
  /(?<=\])\(|:(?=\/)|(?<=www)\.|@/gi,
];

/** What begins a list, a heading or a paragraph elsewhere. */
const beginnings = [/^(?:[#+=>-]|\d+[.)])/gm, /\n{2,}/g];

const special = '&<>_*~[]\\(:.@#+=-)\n`!';
/** Code points that no text ever has stand in for characters that must be written as they are. */
const firstStandIn = 0xfdd0;
const standIns = /[\ufdd0-\ufdef]/g;

function hidden(character: string): string {
  const place = special.indexOf(character);
  return place < 0 ? character : String.fromCharCode(firstStandIn + place);
}

const hideAll =
  (expressions: RegExp[]): Hide =>
  (text) =>
    expressions.reduce(
      (rest, each) => rest.replace(each, (found) => Array.from(found, hidden).join('')),
      text,
    );

/** For whoever reads the text as it stands. */
export const hideSpecial: Hide = (text) => Array.from(text, hidden).join('');
export const hideHarmless = hideAll(harmless);
export const hideInStatement = hideAll([...beginnings, ...harmless]);

export const showHidden: Hide = (text) =>
  text.replaceAll(standIns, (each) => special[each.charCodeAt(0) - firstStandIn]!);
