/*
 * Turns a Markdown tree into Typst code that calls the functions defined in paperStyles, such as
 * task, sheet and callout. Blocks are converted recursively, since lists and quotes contain
 * further blocks, and the take function is passed down so that a flowchart is found at any depth.
 * Words of the text go in as string literals, so Typst does not read signs such as # or * in them
 * as code.
 */
import type { List, Nodes, Parents, PhrasingContent, RootContent, Table, TableRow } from 'mdast';
import { isLinkAddress } from '#base/isLinkAddress.ts';
import { isLabel, isLoose, plainTextOf } from '#models/export/paperMarkdown.ts';
import { calloutOf } from '#models/export/word/callouts.ts';
import { isRightToLeft } from '#models/export/word/formats.ts';
import { columnWidths } from '#models/export/word/wordTable.ts';
import { quoted } from './typst.ts';

/** Returns the Typst drawing for the Mermaid code of a flowchart, or undefined if no drawing is left for this code. */
type TakeDrawing = (diagram: string) => string | undefined;

/** Returns code that puts the pieces into the document one after the other. */
const joined = (pieces: readonly string[]): string => `{${pieces.join('\n')}}`;

/** Sets the writing direction to that of the text. A text without letters takes the direction of its surroundings. */
function directed(words: Nodes, code: string): string {
  const text = plainTextOf(words);
  return /\p{L}/u.test(text) ? `text(dir: ${isRightToLeft(text) ? 'rtl' : 'ltr'}, ${code})` : code;
}

/**
 * For example, a and b on two lines become "a", linebreak(), "b".
 */
const linesOf = (text: string): string[] =>
  text.split('\n').flatMap((line, index) => [...(index > 0 ? ['linebreak()'] : []), quoted(line)]);

/** Returns the text of a paragraph with its styles, such as bold and italic. */
const inline = ({ children }: Parents): string =>
  joined((children as PhrasingContent[]).flatMap(inlinePieces));

function inlinePieces(word: PhrasingContent): string[] {
  switch (word.type) {
    case 'strong':
      return [`strong(${inline(word)})`];
    case 'emphasis':
      return [`emph(${inline(word)})`];
    case 'delete':
      return [`strike(${inline(word)})`];
    case 'inlineCode':
      return [`named(${quoted(word.value)})`];
    case 'link':
      return [
        isLinkAddress(word.url) ? `link(${quoted(word.url)}, ${inline(word)})` : inline(word),
      ];
    default:
      // Types without a case of their own lose their styling and go in as plain text.
      return linesOf(plainTextOf(word));
  }
}

/**
 * Gives words their own direction without making them a paragraph, for table cells and the items
 * of tight lists.
 */
const written = (words: Parents): string => directed(words, inline(words));

function list(block: List, take: TakeDrawing): string {
  const { ordered, start, children: items } = block;
  const loose = isLoose(block);
  // An open task has checked set to false, so the type is tested, not the value.
  const isTask = ({ checked }: (typeof items)[0]) => typeof checked === 'boolean';
  const bodies = items.map((item) => {
    const pieces = item.children.flatMap((child) =>
      child.type === 'paragraph' && !loose ? [written(child)] : blockPieces(child, take),
    );
    return isTask(item)
      ? directed(item, `task(${item.checked}, ${joined(pieces)})`)
      : joined(pieces);
  });
  // One task is enough to turn the whole list into a stack. Its other items then appear without a
  // bullet or number.
  if (items.some(isTask)) return `stack(spacing: 0.7em, ${bodies.join(', ')})`;
  const kind = ordered ? `enum(start: ${start || 1}, ` : 'list(';
  return `${kind}tight: ${!loose}, ${bodies.join(', ')})`;
}

/** Number of wide letters that fit next to each other on a page. */
const lettersOnPage = 80;
/**
 * Kept free in each column, in the same wide letters.
 */
const lettersOfMargin = 2;

function table({ children: rows, align }: Table): string {
  const widths = columnWidths(rows.map((row) => row.children.map(plainTextOf)));
  const whole = widths.reduce((total, width) => total + width);
  // With widths 1 and 3, the first column gets floor(80 × 1 / 4) - 2 = 18 letters. Words of 19 or
  // more can then break within the cell. The minimum of 1 keeps very narrow columns valid.
  const roomOf = (column: number) =>
    Math.max(1, Math.floor((lettersOnPage * widths[column]!) / whole) - lettersOfMargin);
  const cellsOf = (row: TableRow) =>
    row.children
      .map((cell, column) => `broken(${roomOf(column) + 1}, ${written(cell)})`)
      .join(', ');
  const [header, ...others] = rows.map(cellsOf);
  // The commas before the closing brackets matter: with a single column, Typst would otherwise
  // read a plain value instead of an array.
  return `sheet((${widths.map((width) => `${width}fr`).join(', ')},), (${widths
    .map((_, column) => align?.[column] ?? 'start')
    .join(', ')},), table.header(${header}), ${others.join(', ')})`;
}

const blockPieces = (block: RootContent, take: TakeDrawing): string[] =>
  plainBlockPieces(block, take).map((piece) => directed(block, piece));

function plainBlockPieces(block: RootContent, take: TakeDrawing): string[] {
  switch (block.type) {
    case 'heading':
      return [`heading(level: ${block.depth}, ${inline(block)})`];
    case 'paragraph':
      // A label becomes a lead, which is sticky and so stays on the page of the block that
      // follows.
      return [isLabel(block) ? `lead(${inline(block)})` : `par(${inline(block)})`];
    case 'table':
      return [table(block)];
    case 'blockquote': {
      const callout = calloutOf(block);
      // The first child is left out of the body, because the label is drawn in its place.
      return callout
        ? [
            `callout(${quoted(callout.label)}, rgb("#${callout.color}"), ${typstBlocks(block.children.slice(1), take)})`,
          ]
        : [`quoted(${typstBlocks(block.children, take)})`];
    }
    case 'list':
      // Reached for lists directly inside a list item. The others are handled by typstBlocks,
      // which wraps them in a block.
      return [list(block, take)];
    case 'code':
      // Taking a drawing uses it up, so call take once for each code block. Without a drawing, the
      // Mermaid code is shown as a listing.
      return [(block.lang === 'mermaid' && take(block.value)) || `listing(${quoted(block.value)})`];
    default:
      // Other blocks, such as thematic breaks and HTML, are left out of the document.
      return [];
  }
}

/** Converts Markdown blocks into Typst code. */
export const typstBlocks = (blocks: readonly RootContent[], take: TakeDrawing): string =>
  joined(
    blocks.flatMap((block) =>
      block.type === 'list'
        ? [directed(block, `block(${list(block, take)})`)]
        : blockPieces(block, take),
    ),
  );
