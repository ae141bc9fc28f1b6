import type { Mark, Node } from '@tiptap/pm/model';
import type { PhrasingContent } from 'mdast';
import { isBoldBesideLetters } from '#ui/markdown/boldBesideLetters.ts';
import type { Verbatim } from './markdownTree.ts';
import type { Hide } from './plainCharacters.ts';

/** A piece of a line, and the marks that still have to be written around it. */
interface Piece {
  node: Node;
  text: string;
  marks: readonly Mark[];
}

const edges = /^([ \t]*)(.*?)([ \t]*)$/s;
const blanksAroundNewLine = /[ \t]*\n[ \t]*/g;
const verbatim = (value: string): Verbatim => ({ type: 'verbatim', value });

const isLineEnd = (piece?: Piece) => !piece || piece.node.type.name === 'hardBreak';
const isLiteral = ({ marks }: Node) =>
  marks.some(({ type }) => type.name === 'code' || type.name === 'asWritten');

const isBlank = ({ node, text }: Piece) => node.isText && !isLiteral(node) && /^[ \t]*$/.test(text);

/**
 * Returns hidden text, such as the address of a link, without the marks that the editor has added. If the user has
 * changed the text, it is no longer hidden.
 */
function asSeen(node: Node, block: Node): Node {
  const unseen = node.marks.find(({ attrs }) => attrs.unseen);
  if (!unseen) return node;
  const isUntouched = unseen.attrs.unseen === block.textContent;
  return node.mark(isUntouched ? [unseen] : unseen.removeFromSet(node.marks));
}

/**
 * Splits a line into pieces. Spaces at the edges become pieces of their own, because Markdown doesn't allow them at the
 * ends of a line or of bold text.
 */
function piecesOf(block: Node): Piece[] {
  const pieces = block.children.flatMap((child): Piece[] => {
    const node = asSeen(child, block);
    const { text = '', marks } = node;
    if (!text || isLiteral(node)) return [{ node, text, marks }];
    const parts = edges.exec(text.replaceAll(blanksAroundNewLine, '\n'))!.slice(1);
    return parts.filter(Boolean).map((part) => ({ node, text: part, marks }));
  });
  return pieces.filter(
    (piece, index) =>
      !isBlank(piece) || !(isLineEnd(pieces[index - 1]) || isLineEnd(pieces[index + 1])),
  );
}

const latinWord = /([\p{sc=Latn}\d]+)/u;

const isWord = ({ node, text }: Piece) => !isLiteral(node) && latinWord.test(text);

/** Splits a piece into its words and the characters between them. */
const splitIntoWords = (piece: Piece): Piece[] =>
  isWord(piece)
    ? piece.text.split(latinWord).flatMap((text) => (text ? { ...piece, text } : []))
    : [piece];

/** Where italics begin before a word and end within it, extends them to the end of the word. */
function italicToWordEnd(pieces: Piece[]): Piece[] {
  /** Italics that began before the current word. */
  let italic: Mark | undefined;
  return pieces.map((piece, index) => {
    const own = piece.marks.find(({ type }) => type.name === 'italic');
    const isFirstOfWord = index === 0 || !isWord(pieces[index - 1]!);
    if (!isWord(piece) || (isFirstOfWord && !own)) italic = own;
    return italic ? { ...piece, marks: italic.addToSet(piece.marks) } : piece;
  });
}

/**
 * Extends italics of several words to whole words. In "W*e agreed*", the asterisks would be read as text, as in
 * "Kolleg*innen".
 */
function withWholeItalicWords(pieces: Piece[]): Piece[] {
  const words = italicToWordEnd(pieces.flatMap(splitIntoWords));
  return italicToWordEnd(words.toReversed()).toReversed();
}

function leaf({ node, text }: Piece, lineBreak?: string): PhrasingContent {
  const { src, alt, title } = node.attrs;
  if (node.type.name === 'image') return { type: 'image', url: src, alt, title };
  if (node.type.name === 'hardBreak') return lineBreak ? verbatim(lineBreak) : { type: 'break' };
  if (node.marks.some(({ type }) => type.name === 'code'))
    return { type: 'inlineCode', value: text };
  if (isLiteral(node)) return verbatim(text);
  return { type: 'text', value: text };
}

/** If two marks end at the same place, the one that comes first here is written around the other. */
const order = ['link', 'italic', 'bold', 'strike'];
const types = { italic: 'emphasis', bold: 'strong', strike: 'delete' } as const;

function marked(mark: Mark, children: PhrasingContent[]): PhrasingContent {
  const { href, title } = mark.attrs;
  if (mark.type.name === 'link') return { type: 'link', url: href, title, children };
  return { type: types[mark.type.name as keyof typeof types], children };
}

/** Returns the mark that covers the most pieces from `start` on, and where this mark ends. */
function outerMark(pieces: Piece[], start: number): { mark?: Mark; end: number } {
  const found = order.flatMap((name) => {
    const mark = pieces[start]!.marks.find(({ type }) => type.name === name);
    if (!mark) return [];
    const end = pieces.findIndex(({ marks }, index) => index > start && !mark.isInSet(marks));
    return [{ mark, end: end < 0 ? pieces.length : end }];
  });
  return found.reduce((longest, each) => (each.end > longest.end ? each : longest), {
    end: start + 1,
    ...found[0],
  });
}

function nested(pieces: Piece[], lineBreak?: string): PhrasingContent[] {
  const written: PhrasingContent[] = [];
  for (let start = 0; start < pieces.length;) {
    const { mark, end } = outerMark(pieces, start);
    if (!mark) written.push(leaf(pieces[start]!, lineBreak));
    else {
      const within = pieces
        .slice(start, end)
        .map((piece) => ({ ...piece, marks: mark.removeFromSet(piece.marks) }));
      const first = within.findIndex((piece) => !isBlank(piece));
      const last = within.findLastIndex((piece) => !isBlank(piece)) + 1;
      const [before, words, after] = [
        within.slice(0, first),
        within.slice(first, last),
        within.slice(last),
      ].map((part) => nested(part, lineBreak));
      written.push(...before!);
      if (words!.length > 0) written.push(marked(mark, words!));
      written.push(...after!);
    }
    start = end;
  }
  return joined(written);
}

/** Joins neighbouring text nodes. */
function joined(nodes: PhrasingContent[]): PhrasingContent[] {
  const all: PhrasingContent[] = [];
  for (const node of nodes) {
    const last = all.at(-1);
    if (node.type === 'text' && last?.type === 'text') last.value += node.value;
    else all.push(node);
  }
  return all;
}

/**
 * Returns a node that is written with few escapes, as people write Markdown. The caller has to check that the result
 * still means the same.
 */
function plain(node: PhrasingContent, hide: Hide): PhrasingContent {
  if (node.type === 'text') return { ...node, value: hide(node.value) };
  if (!('children' in node)) return node;
  const [only, ...others] = node.children;
  const words = others.length === 0 && only?.type === 'text' ? only.value : '';
  if (node.type === 'strong' && isBoldBesideLetters(words)) return verbatim(`**${words}**`);
  const isAddress = node.type === 'link' && words && node.url.endsWith(words) && !node.title;
  if (isAddress) return verbatim(words);
  return { ...node, children: node.children.map((child) => plain(child, hide)) } as PhrasingContent;
}

/** Converts the content of a paragraph, heading or table cell to Markdown nodes. */
export function writeInline(block: Node, lineBreak?: string, hide?: Hide): PhrasingContent[] {
  const pieces = piecesOf(block);
  // Remove line breaks at the end of a heading. Markdown would read them as a backslash.
  if (!lineBreak) while (pieces.at(-1)?.node.type.name === 'hardBreak') pieces.pop();
  const content = nested(withWholeItalicWords(pieces), lineBreak);
  return hide ? content.map((node) => plain(node, hide)) : content;
}
