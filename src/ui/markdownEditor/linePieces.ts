import type { Mark, Node } from '@tiptap/pm/model';
import { spacedLetter } from '#ui/markdown/escapedSigns.ts';

/** A piece of a line, and the marks that still have to be written around it. */
export interface Piece {
  node: Node;
  text: string;
  marks: readonly Mark[];
}

const edges = /^([ \t]*)(.*?)([ \t]*)$/s;
const blanksAroundNewLine = /[ \t]*\n[ \t]*/g;

const isLineEnd = (piece?: Piece) => !piece || piece.node.type.name === 'hardBreak';

export const isLiteral = ({ marks }: Node) =>
  marks.some(({ type }) => type.name === 'code' || type.name === 'asWritten');

export const isBlank = ({ node, text }: Piece) =>
  node.isText && !isLiteral(node) && /^[ \t]*$/.test(text);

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
export function piecesOf(block: Node): Piece[] {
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

const word = new RegExp(`(${spacedLetter.source}+)`, 'u');

const isWord = ({ node, text }: Piece) => !isLiteral(node) && word.test(text);

/** Splits a piece into its words and the characters between them. */
const splitIntoWords = (piece: Piece): Piece[] =>
  isWord(piece)
    ? piece.text.split(word).flatMap((text) => (text ? { ...piece, text } : []))
    : [piece];

/** Where italics begin before the end of a word, extends them to its end. */
function italicToWordEnd(pieces: Piece[]): Piece[] {
  let italic: Mark | undefined;
  return pieces.map((piece) => {
    const own = piece.marks.find(({ type }) => type.name === 'italic');
    italic = isWord(piece) ? (own ?? italic) : undefined;
    return italic ? { ...piece, marks: italic.addToSet(piece.marks) } : piece;
  });
}

/** Extends italics to whole words. In "W*e agreed*", the first asterisk would be read as text. */
export function withWholeItalicWords(pieces: Piece[]): Piece[] {
  const words = italicToWordEnd(pieces.flatMap(splitIntoWords));
  return italicToWordEnd(words.toReversed()).toReversed();
}
