/*
 * Converts a Markdown tree to Word blocks by recursion. Quotes and lists write their children
 * through the same functions, and pass down a `Place` with the list depth, the quote's inset and
 * the inherited format. Paragraphs stay plain options until the end, because a list adds its
 * marker to the first block of an item after that block is written. Blocks must be visited from
 * top to bottom, since `takePicture` hands out pictures one after another.
 */
import { BorderStyle, HeadingLevel, type IParagraphOptions, Table, TextRun } from 'docx';
import type { Blockquote, List, RootContent } from 'mdast';
import { isLabel, isLoose, plainTextOf } from '../paperMarkdown.ts';
import type { Block } from './block.ts';
import { calloutBox, calloutLabel, calloutOf } from './callouts.ts';
import {
  bodyRun,
  headingFormat,
  isRightToLeft,
  paragraph,
  type ParagraphFormat,
  spaced,
} from './formats.ts';
import { textRuns, writtenParagraph } from './inlineRuns.ts';
import { wordTable } from './wordTable.ts';

const bullets = ['•', '◦', '▪'];

/** Returns the marker of a list item, and how far its text is indented behind the marker. */
function listMarker(list: List, index: number, level: number) {
  // Only task list items have a boolean here.
  const { checked } = list.children[index]!;
  if (typeof checked === 'boolean') return { marker: checked ? '☑' : '☐', hanging: 240 };
  if (!list.ordered)
    return { marker: bullets[Math.min(level, 2)]!, hanging: level > 0 ? 144 : 240 };
  const marker = `${(list.start ?? 1) + index}.`;
  // Longer numbers need more room: "9." gets 240, and "10." gets 360.
  return { marker, hanging: 240 + 120 * Math.max(0, marker.length - 2) };
}

/** The style `classic` puts callouts into boxes. The style `clean` only adds a coloured label. */
export type CalloutStyle = 'classic' | 'clean';

/** The style and the pictures of a document, which its Markdown doesn't contain. */
export interface WordOptions {
  calloutStyle: CalloutStyle;
  /** Returns the next unused picture of a diagram, or undefined if none is left. */
  takePicture: (diagram: string) => IParagraphOptions | undefined;
}

interface Place {
  /** The number of lists around the block. */
  depth: number;
  /** The indentation of the quotes around the block. */
  inset: number;
  /** The format that the block inherits from the blocks around it. */
  format: ParagraphFormat;
}

const onPage: Place = { depth: 0, inset: 0, format: {} };

/**
 * The two highest Markdown levels share the first Word level, in line with `Math.max(1,
 * block.depth - 1)` in `writeBlock`.
 */
const headingStyles = [
  HeadingLevel.HEADING_1,
  HeadingLevel.HEADING_1,
  HeadingLevel.HEADING_2,
  HeadingLevel.HEADING_3,
  HeadingLevel.HEADING_4,
  HeadingLevel.HEADING_5,
];

const codeRun = { ...bodyRun, size: 20, font: { ascii: 'Consolas', hAnsi: 'Consolas' } };

/** Converts Markdown blocks to blocks of a Word document. */
export function writeBlocks(
  blocks: readonly RootContent[],
  options: WordOptions,
  place: Place = onPage,
): Block[] {
  return blocks.flatMap((block) => writeBlock(block, options, place));
}

function writeBlock(block: RootContent, options: WordOptions, place: Place): Block[] {
  const { format } = place;
  switch (block.type) {
    case 'heading': {
      const { run, paragraph: own } = headingFormat(Math.max(1, block.depth - 1));
      const heading = headingStyles[block.depth - 1];
      return [writtenParagraph(block, run, format, { ...own, heading })];
    }
    case 'paragraph':
      return [writtenParagraph(block, bodyRun, format, isLabel(block) ? { keepNext: true } : {})];
    case 'table':
      return [wordTable(block)];
    case 'blockquote':
      return writeQuote(block, options, place);
    case 'list':
      return writeList(block, options, place);
    case 'code': {
      // Without a picture, the source of the diagram is written as code, like any other code
      // block.
      const picture = block.lang === 'mermaid' && options.takePicture(block.value);
      const spacing = spaced(80, 120, 280);
      return [picture || paragraph(textRuns(block.value, codeRun), format, { spacing })];
    }
    // Horizontal rules end here, so the `---` that separates callouts in the Markdown leaves
    // nothing in the document.
    default:
      return [];
  }
}

function writeQuote(quote: Blockquote, options: WordOptions, place: Place): Block[] {
  // The inset is passed beside the format because `writeList` replaces `indent.left` and has to
  // count the quote's indentation itself.
  const inQuote = (inset: number, format: ParagraphFormat): Place => ({
    ...place,
    inset,
    format: { ...place.format, ...format },
  });
  const callout = calloutOf(quote);
  if (!callout) {
    // The rule stands on the side where reading starts.
    const side = isRightToLeft(plainTextOf(quote)) ? 'right' : 'left';
    const format: ParagraphFormat = {
      indent: { left: 360, right: 180 },
      spacing: spaced(80, 120),
      border: { [side]: { style: BorderStyle.SINGLE, size: 8, color: 'D9D9D9', space: 12 } },
    };
    return writeBlocks(quote.children, options, inQuote(360, format));
  }
  // The first paragraph only names the type of the callout. The label takes its place.
  const body = quote.children.slice(1);
  // The box is a table cell with its own margins, so its body starts from the page's format. Only
  // the list depth is kept.
  if (options.calloutStyle === 'classic')
    return calloutBox(callout, writeBlocks(body, options, { ...onPage, depth: place.depth }));
  return [
    calloutLabel(callout, place.format),
    ...writeBlocks(body, options, inQuote(300, { indent: { left: 300 } })),
  ];
}

function writeList(list: List, options: WordOptions, place: Place): Block[] {
  const level = Math.min(place.depth, 8);
  return list.children.flatMap((item, index) => {
    const { marker, hanging } = listMarker(list, index, level);
    // A bullet in a list of the second level inside an ordinary quote gets 360 + 300 + 144 = 804.
    const indent = place.inset + 300 * level + hanging;
    const spacing = spaced(0, isLoose(list) ? 160 : 100);
    const blocks = item.children.flatMap((child, position) => {
      const isFirst = position === 0;
      // Only the first block hangs, to make room for the marker; later blocks align with the text
      // behind it. If there are later blocks, the first one stays on the same page as the next.
      const format: ParagraphFormat = {
        ...place.format,
        spacing,
        indent: { ...place.format.indent, left: indent, hanging: isFirst ? hanging : undefined },
        keepNext: isFirst && item.children.length > 1,
      };
      return writeBlock(child, options, { ...place, depth: place.depth + 1, format });
    });
    const [first, ...others] = blocks;
    // An empty item, or one that starts with a table, has no paragraph that could hold the marker.
    if (!first || first instanceof Table) return blocks;
    const mark = new TextRun({ ...bodyRun, text: `${marker} ` });
    return [{ ...first, children: [mark, ...(first.children ?? [])] }, ...others];
  });
}
