import type { JSONContent } from '@tiptap/core';

/** Special characters that Markdown reads as themselves in the place where they stand. */
const harmless = [
  /&(?!#?\w+;)/g,
  /<(?![a-z/!?])/gi,
  /(?<=\S.*)>/g,
  /(?<=[\p{L}\p{N}])_+(?=[\p{L}\p{N}])/gu,
  /(?<=\S[^\S\n]+)[*~_](?=\s)/g,
  /(?<!^)\[[^[\]\\`*_~&<]*\](?![([:])/g,
];

const special = '&<>_*~[]\\';
/** Code points that no text ever has stand in for characters that must be written as they are. */
const firstStandIn = 0xfdd0;
const standIns = /[\ufdd0-\ufdd8]/g;
/** Hides special characters from whoever would escape them. */
export const hide = (text: string) =>
  text.replaceAll(/[&<>_*~[\]\\]/g, (each) =>
    String.fromCharCode(firstStandIn + special.indexOf(each)),
  );
const show = (text: string) =>
  text.replaceAll(standIns, (each) => special[each.charCodeAt(0) - firstStandIn]!);

function hideHarmless(node: JSONContent): JSONContent {
  const isCode = node.type === 'codeBlock' || node.marks?.some(({ type }) => type === 'code');
  if (isCode) return node;
  if (node.text === undefined) return { ...node, content: node.content?.map(hideHarmless) };
  return { ...node, text: harmless.reduce((text, each) => text.replace(each, hide), node.text) };
}

/**
 * Writes a document as Markdown without escapes that it can do without: many places show these texts as they are, and
 * "R&amp;D" is no pleasure to read.
 */
export const withPlainCharacters = (
  document: JSONContent,
  write: (document: JSONContent) => string,
): string => show(write(hideHarmless(document)));
