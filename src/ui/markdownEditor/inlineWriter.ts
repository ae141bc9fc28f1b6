import type { Mark, Node } from '@tiptap/pm/model';
import type { PhrasingContent } from 'mdast';
import { isBoldBesideLetters } from '#ui/markdown/boldBesideLetters.ts';
import { isBlank, isLiteral, type Piece, piecesOf, withWholeItalicWords } from './linePieces.ts';
import type { Verbatim } from './markdownTree.ts';
import type { Hide } from './plainCharacters.ts';

const verbatim = (value: string): Verbatim => ({ type: 'verbatim', value });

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

/** Converts pieces to nodes, one within the other where their marks are. */
function nested(pieces: Piece[], lineBreak?: string): PhrasingContent[] {
  const written: PhrasingContent[] = [];
  for (let start = 0; start < pieces.length;) {
    const { mark, end } = outerMark(pieces, start);
    if (mark) written.push(...markedPieces(mark, pieces.slice(start, end), lineBreak));
    else written.push(leaf(pieces[start]!, lineBreak));
    start = end;
  }
  return joined(written);
}

/** Writes a mark around its pieces. Spaces at the edges stay outside, because Markdown doesn't allow them inside. */
function markedPieces(mark: Mark, pieces: Piece[], lineBreak?: string): PhrasingContent[] {
  const within = pieces.map((piece) => ({ ...piece, marks: mark.removeFromSet(piece.marks) }));
  const first = within.findIndex((piece) => !isBlank(piece));
  if (first < 0) return nested(within, lineBreak);
  const end = within.findLastIndex((piece) => !isBlank(piece)) + 1;
  const words = nested(within.slice(first, end), lineBreak);
  return [
    ...nested(within.slice(0, first), lineBreak),
    marked(mark, words),
    ...nested(within.slice(end), lineBreak),
  ];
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
