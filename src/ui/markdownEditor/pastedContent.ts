import { Fragment, type Schema, Slice } from '@tiptap/pm/model';
import type { EditorState, Selection } from '@tiptap/pm/state';
import { type ReadBlock, readDocument, readMarkdownBlocks } from './documentReader.ts';
import type { InlineMode } from './editorExtensions.ts';
import { numberAt } from './listPosition.ts';
import { isBesideWords, isInCell, isSeveralItems } from './pastedPlace.ts';
import { withPlainSigns } from './plainSigns.ts';

interface PastedText {
  /** Set when the user pastes without formatting. */
  isPlain: boolean;
  inline?: InlineMode;
  /** Stores the source of pasted blocks, so that unchanged blocks needn't be converted to Markdown again. */
  keep: (schema: Schema, blocks: ReadBlock[]) => void;
}

const lineEnd = /\r\n|\r|\n/;

/** Whether a pasted line becomes part of an existing line, and must not be read as a list or heading. */
const isPartOfLine = (text: string, state: EditorState): boolean =>
  !lineEnd.test(text) &&
  (isInCell(state) || isBesideWords(state) || /^\s*(?!1[.)])\d+[.)]/.test(text));

/** Removes the number of a pasted item if the item at the caret already has this number. */
const withoutOwnNumber = (text: string, { $from }: Selection): string =>
  text.replace(/^\s*(\d+)[.)]\s+(?!\d+[.)])/, (marker, number: string) =>
    $from.parentOffset === 0 && Number(number) === numberAt($from) ? '' : marker,
  );

/** Returns a pasted text as part of a line. Spaces at its ends are kept, although Markdown would remove them. */
function partOfLine(schema: Schema, text: string): Fragment {
  const [, before, words = '', after] = /^(\s*)(.*?)(\s*)$/s.exec(text)!;
  const line = schema.nodeFromJSON(readDocument(withPlainSigns(words, true), 'item')).firstChild!;
  const blanks = (found?: string) => (found ? Fragment.from(schema.text(found)) : Fragment.empty);
  return Fragment.from(line.copy(blanks(before).append(line.content).append(blanks(after))));
}

/** Returns text as a heading. Line breaks become spaces, because a heading is a single line. */
function headingContent(schema: Schema, text: string): Fragment {
  const line = text.trim().replaceAll(/\s*[\r\n]\s*/g, ' ');
  return schema.nodeFromJSON(readDocument(line, 'heading')).content;
}

/** Returns text as it is, without reading it as Markdown. */
function plainContent(schema: Schema, text: string, inline?: InlineMode): Fragment {
  const { paragraph, hardBreak } = schema.nodes;
  const lines = text.split(lineEnd).map((line) => (line ? [schema.text(line)] : []));
  if (!inline) return Fragment.from(lines.map((line) => paragraph!.create(null, line)));
  const broken = lines.flatMap((line, index) =>
    index > 0 ? [hardBreak!.create(), ...line] : line,
  );
  return Fragment.from(paragraph!.create(null, broken));
}

/** Reads text as Markdown for an editor with a single paragraph. */
const inlineMarkdownContent = (schema: Schema, text: string, inline: InlineMode): Fragment =>
  contentOfBlocks(schema, readMarkdownBlocks(withPlainSigns(text, true), inline));

/** Reads text as Markdown: as a part of the line at the caret, or as blocks. */
function markdownContent(state: EditorState, text: string, keep: PastedText['keep']): Fragment {
  const { schema, selection } = state;
  if (isPartOfLine(text, state)) return partOfLine(schema, withoutOwnNumber(text, selection));
  const blocks = readMarkdownBlocks(withPlainSigns(text, false));
  keep(schema, blocks);
  const content = contentOfBlocks(schema, blocks);
  const beginsLine = text.startsWith('\n') && selection.$from.parentOffset > 0;
  return beginsLine && !isSeveralItems(content.firstChild)
    ? Fragment.from(schema.nodes.paragraph!.create()).append(content)
    : content;
}

const contentOfBlocks = (schema: Schema, blocks: ReadBlock[]): Fragment =>
  Fragment.fromJSON(
    schema,
    blocks.map((block) => block.content),
  );

function contentOf(
  state: EditorState,
  text: string,
  { isPlain, inline, keep }: PastedText,
): Fragment {
  const { schema } = state;
  if (inline === 'heading') return headingContent(schema, text);
  if (isPlain) return plainContent(schema, text, inline);
  const lines = text.replaceAll(/\r\n?/g, '\n').replace(/\n+$/, '');
  return inline
    ? inlineMarkdownContent(schema, lines, inline)
    : markdownContent(state, lines, keep);
}

/**
 * Returns pasted text as content of the editor. The text is read as Markdown, unless the user pastes without
 * formatting.
 */
export const pastedContent = (state: EditorState, text: string, pasted: PastedText): Slice =>
  Slice.maxOpen(contentOf(state, text, pasted), false);
