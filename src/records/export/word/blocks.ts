/*
 * Turns the block tokens of marked into blocks for a Word document. writeBlocks hands each token
 * to writeBlock, which writes the simple kinds itself and leaves quotes and lists to writeQuote
 * and writeList. Those call back for their contents, so nesting is recursion. What the
 * surroundings lend, such as depth and indent, travels down in a Place that is copied and not
 * changed.
 */
import { BorderStyle, HeadingLevel, type IParagraphOptions, Table, TextRun } from 'docx';
import { Lexer, type Token, type Tokens } from 'marked';
import type { Block } from './block.ts';
import { calloutBox, calloutLabel, calloutOf } from './callouts.ts';
import { bodyRun, fonts, headingFormat, paragraph, type ParagraphFormat } from './formats.ts';
import { textRuns, writtenParagraph } from './inlineRuns.ts';
import { wordTable } from './wordTable.ts';

const bullets = ['•', '◦', '▪'];

/** What stands before a list item, and how far its text hangs behind. */
function listMarker(list: Tokens.List, index: number, level: number) {
  const item = list.items[index]!;
  // Comes before the test for order, so a task in a numbered list shows its box instead of a
  // number.
  if (item.task) return { marker: item.checked ? '☑' : '☐', hanging: 240 };
  if (!list.ordered)
    return { marker: bullets[Math.min(level, 2)]!, hanging: level > 0 ? 144 : 240 };
  // Counts on from the list's own start: start 9 and index 1 give '10.', whose third character
  // widens the hang from 240 to 360. '9.' stays at 240.
  const marker = `${(list.start === '' ? 1 : list.start) + index}.`;
  return { marker, hanging: 240 + 120 * Math.max(0, marker.length - 2) };
}

/** A single line end breaks the line, as on the screen. */
export const markdownOptions = { gfm: true, breaks: true };

/** Callouts stand in boxes, or are set apart by their first line alone. */
export type CalloutStyle = 'classic' | 'clean';

/** What a document gets besides the words of its Markdown. */
export interface Furnishing {
  calloutStyle: CalloutStyle;
  /** Gives the picture of a diagram, if there is one left. */
  takePicture: (diagram: string) => IParagraphOptions | undefined;
}

/**
 * Lengths are in twentieths of a point, so 360 is 18 points.
 */
interface Place {
  /** How many lists a block stands in. */
  depth: number;
  /** How far the quotes around it begin from the margin. */
  inset: number;
  /** What it has from the blocks around it. */
  format: ParagraphFormat;
}

const onPage: Place = { depth: 0, inset: 0, format: {} };

/**
 * Looked up by depth less one. The first two depths share a style, in step with the level given to
 * headingFormat: depths 1 and 2 give 1, depth 3 gives 2, depth 6 gives 5.
 */
const headingStyles = [
  HeadingLevel.HEADING_1,
  HeadingLevel.HEADING_1,
  HeadingLevel.HEADING_2,
  HeadingLevel.HEADING_3,
  HeadingLevel.HEADING_4,
  HeadingLevel.HEADING_5,
];

/**
 * Size counts half points, so 20 is 10 points. Only the Latin fonts are replaced; the others stay
 * as in the body.
 */
const codeRun = { ...bodyRun, size: 20, font: { ...fonts, ascii: 'Consolas', hAnsi: 'Consolas' } };

/** Whether a block leaves something in the document. */
export const isWritten = ({ type }: Token): boolean =>
  !['space', 'def', 'hr', 'checkbox'].includes(type);

/** Puts Markdown blocks into Word's. */
export function writeBlocks(
  tokens: readonly Token[],
  furnishing: Furnishing,
  place: Place = onPage,
): Block[] {
  return tokens.flatMap((token) => writeBlock(token, furnishing, place));
}

function writeBlock(token: Token, furnishing: Furnishing, place: Place): Block[] {
  const { format } = place;
  switch (token.type) {
    case 'heading': {
      const { run, paragraph: own } = headingFormat(Math.max(1, token.depth - 1));
      const heading = headingStyles[token.depth - 1];
      return [writtenParagraph(token as Tokens.Heading, run, format, { ...own, heading })];
    }
    case 'paragraph':
    case 'text': {
      // A text token may come without inline tokens; it is then split here, with the same options.
      const { text, tokens = Lexer.lexInline(text, markdownOptions) } = token as Tokens.Text;
      return [writtenParagraph({ text, tokens }, bodyRun, format)];
    }
    case 'table':
      return [wordTable(token as Tokens.Table)];
    case 'blockquote':
      return writeQuote(token as Tokens.Blockquote, furnishing, place);
    case 'list':
      return writeList(token as Tokens.List, furnishing, place);
    case 'code': {
      // Each mermaid block asks once, in document order. When no picture is left, the source of
      // the diagram is written as code.
      const picture = token.lang === 'mermaid' && furnishing.takePicture(token.text);
      const spacing = { before: 80, after: 120, line: 280 };
      return [picture || paragraph(textRuns(token.text, codeRun), format, { spacing })];
    }
    case 'html':
      // Nothing is interpreted: the tags appear as text.
      return [paragraph(textRuns(token.raw.trim(), bodyRun), format)];
    default:
      return [];
  }
}

function writeQuote(quote: Tokens.Blockquote, furnishing: Furnishing, place: Place): Block[] {
  // The merge is shallow, so an indent given here replaces the surrounding one as a whole, and the
  // inset is set, not added.
  const inQuote = (inset: number, format: ParagraphFormat): Place => ({
    ...place,
    inset,
    format: { ...place.format, ...format },
  });
  const callout = calloutOf(quote);
  if (!callout) {
    const format: ParagraphFormat = {
      indent: { left: 360, right: 180 },
      spacing: { before: 80, after: 120, line: 336 },
      border: { left: { style: BorderStyle.SINGLE, size: 8, color: 'D9D9D9', space: 12 } },
    };
    return writeBlocks(quote.tokens, furnishing, inQuote(360, format));
  }
  // The first block is left out, as the callout's label stands in its place.
  const body = quote.tokens.slice(1);
  // A box has margins of its own, so its contents start from the page's format. The depth alone is
  // kept, and lists inside go on with the bullets of their level.
  if (furnishing.calloutStyle === 'classic')
    return calloutBox(callout, writeBlocks(body, furnishing, { ...onPage, depth: place.depth }));
  return [
    calloutLabel(callout, place.format),
    ...writeBlocks(body, furnishing, inQuote(300, { indent: { left: 300 } })),
  ];
}

function writeList(list: Tokens.List, furnishing: Furnishing, place: Place): Block[] {
  // Stops the indent from growing after eight levels.
  const level = Math.min(place.depth, 8);
  return list.items.flatMap((item, index) => {
    const { marker, hanging } = listMarker(list, index, level);
    // A bulleted item one list down, within a quote at 360, gets 360 + 300 + 144 = 804; its mark
    // hangs back to 660.
    const left = place.inset + 300 * level + hanging;
    const spacing = { before: 0, after: list.loose ? 160 : 100, line: 336 };
    // Sorted out beforehand, so that position 0 is a block that can bear the mark and not, say, a
    // checkbox token.
    const written = item.tokens.filter(isWritten);
    const blocks = written.flatMap((token, position) => {
      const isFirst = position === 0;
      // Only the first block hangs. The explicit undefined clears a hang inherited from an outer
      // item, and keepNext holds the first block on the page of the one after it.
      const format: ParagraphFormat = {
        ...place.format,
        spacing,
        indent: { ...place.format.indent, left, hanging: isFirst ? hanging : undefined },
        keepNext: isFirst && written.length > 1,
      };
      return writeBlock(token, furnishing, { ...place, depth: place.depth + 1, format });
    });
    const [first, ...others] = blocks;
    // A table cannot take the mark as a run, and an empty item writes nothing. Its number is still
    // used up, so an empty second item leaves 1. and 3.
    if (!first || first instanceof Table) return blocks;
    const mark = new TextRun({ ...bodyRun, text: `${marker} ` });
    // The first block is still plain options here, so a copy with the mark before its children is
    // enough.
    return [{ ...first, children: [mark, ...(first.children ?? [])] }, ...others];
  });
}
