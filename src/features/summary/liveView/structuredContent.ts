/*
 * Turns the JSON content of a summary block into typed data that a view can draw, or into
 * undefined. The block type selects a reader, which builds its result from small checking
 * functions. A failed check throws, and the parser at the end catches this, so readers never
 * return half-valid data. For translated content, the original is read too and compared with the
 * translation before anything is returned.
 */
import { isRecord } from '#base/isRecord.ts';
import type { LiveSummaryBlock, LiveSummaryCausalSource } from '#models/liveSummary/model.ts';

export interface LiveSummaryTable {
  type: 'table';
  caption: string;
  headers: string[];
  /** Each row has as many cells as there are headers. */
  rows: string[][];
}

export interface LiveSummaryCardGrid {
  type: 'card_grid';
  label: string;
  cards: { title: string; items: string[] }[];
}

export interface LiveSummaryTimeline {
  type: 'timeline';
  label: string;
  /**
   * The description may be missing in the JSON and, unlike the label, may contain line breaks.
   */
  nodes: { label: string; description: string }[];
}

interface CausalBranch {
  text: string;
  status: 'confirmed_cause' | 'hypothesis';
  /**
   * The sources themselves, already looked up from the indices in the JSON. Each branch has at
   * least one.
   */
  sources: LiveSummaryCausalSource[];
}

export interface LiveSummaryCausalAnalysis {
  type: 'causal_analysis';
  title: string;
  branches: CausalBranch[];
}

export type LiveSummaryStructuredContent =
  | LiveSummaryTable
  | LiveSummaryCardGrid
  | LiveSummaryTimeline
  | LiveSummaryCausalAnalysis;

/** Thrown if the JSON of a block has an unexpected structure. The block is then shown as text. */
class WrongShape extends Error {}

/**
 * Also narrows the type for the compiler, so the code after a call can use the value without a
 * cast.
 */
function check(isRight: boolean): asserts isRight {
  if (!isRight) throw new WrongShape();
}

/**
 * Accepts a blank text, which suits table cells. Use `label` where something must be visible.
 */
function line(value: unknown): string {
  check(typeof value === 'string' && !/[\r\n]/.test(value));
  return value;
}

/**
 * Trims only for the test. The text is returned with its outer spaces.
 */
function label(value: unknown): string {
  const text = line(value);
  check(text.trim() !== '');
  return text;
}

/**
 * Both limits are inclusive and are checked before any item is read. One bad item rejects the
 * whole list.
 */
function listOf<Item>(
  value: unknown,
  [least, most]: [number, number],
  read: (item: unknown) => Item,
): Item[] {
  check(Array.isArray(value) && value.length >= least && value.length <= most);
  // `map` also passes the index and the array, so a reader with an optional second parameter would
  // receive the index there.
  return value.map(read);
}

function record(value: unknown): Record<string, unknown> {
  check(isRecord(value));
  return value;
}

function readTable({ caption, headers, rows }: Record<string, unknown>): LiveSummaryTable {
  // Read before the rows, because the number of headers fixes the length of each row: three
  // headers give the limits [3, 3].
  const columns = listOf(headers, [2, 8], label);
  const { length } = columns;
  return {
    type: 'table',
    caption: line(caption),
    headers: columns,
    rows: listOf(rows, [2, 15], (row) => listOf(row, [length, length], line)),
  };
}

const readCardGrid = (content: Record<string, unknown>): LiveSummaryCardGrid => ({
  type: 'card_grid',
  label: label(content.label),
  cards: listOf(content.cards, [2, 6], (card) => {
    const { title, items } = record(card);
    return { title: label(title), items: listOf(items, [1, 8], label) };
  }),
});

const readTimeline = (content: Record<string, unknown>): LiveSummaryTimeline => ({
  type: 'timeline',
  label: label(content.label),
  nodes: listOf(content.nodes, [2, 12], (node) => {
    // The default applies only if the description is absent. A null reaches the check below and is
    // rejected.
    const { label: name, description = '' } = record(node);
    check(typeof description === 'string');
    return { label: label(name), description };
  }),
});

function readCausalAnalysis(
  { title, branches }: Record<string, unknown>,
  { causal_sources = [] }: LiveSummaryBlock,
): LiveSummaryCausalAnalysis {
  const sourceAt = (index: unknown): LiveSummaryCausalSource => {
    // A text such as "0" or a fraction counts as no source. A negative index or one past the end
    // finds undefined, and the check rejects it too.
    const source = Number.isSafeInteger(index) ? causal_sources[index as number] : undefined;
    check(source !== undefined);
    return source;
  };
  const read = listOf(branches, [3, 5], (branch): CausalBranch => {
    const { text, status, source_indices } = record(branch);
    check(status === 'confirmed_cause' || status === 'hypothesis');
    const sources = listOf(source_indices, [1, Infinity], sourceAt);
    // Compares indices, not sources: [0, 0] gives a set of size 1 but two sources, so it fails.
    // The cast holds because `sourceAt` has already accepted every index as an integer.
    check(new Set(source_indices as number[]).size === sources.length);
    return { text: label(text), status, sources };
  });
  // An analysis made up only of hypotheses is rejected.
  check(read.some(({ status }) => status === 'confirmed_cause'));
  return { type: 'causal_analysis', title: label(title), branches: read };
}

/**
 * A block type without an entry here has no structured form, and the parser returns undefined for
 * it.
 */
const readers: Partial<
  Record<
    LiveSummaryBlock['block_type'],
    (content: Record<string, unknown>, block: LiveSummaryBlock) => LiveSummaryStructuredContent
  >
> = {
  table: readTable,
  card_grid: readCardGrid,
  timeline: readTimeline,
  causal_analysis: readCausalAnalysis,
};

/** Whether two JSON values differ only in their texts. */
function hasSameShape(one: unknown, other: unknown): boolean {
  // Any text matches any other, including a changed status. Statuses are therefore compared
  // separately.
  if (typeof one === 'string') return typeof other === 'string';
  if (Array.isArray(one)) {
    const isSameList = Array.isArray(other) && one.length === other.length;
    return isSameList && one.every((item, index) => hasSameShape(item, other[index]));
  }
  // Numbers, booleans and null must be equal, so a translation can't point a cause to other source
  // indices.
  if (!isRecord(one)) return one === other;
  // Equal key counts, together with each key being present in the other value, mean equal sets of
  // keys. Their order doesn't matter.
  const keys = Object.keys(one);
  return (
    isRecord(other) &&
    keys.length === Object.keys(other).length &&
    keys.every((key) => Object.hasOwn(other, key) && hasSameShape(one[key], other[key]))
  );
}

/**
 * Keeps the order of the branches, so a translation that swaps a confirmed cause with a hypothesis
 * is noticed. Other types have no statuses to compare.
 */
const statusesOf = (content: LiveSummaryStructuredContent): string =>
  content.type === 'causal_analysis' ? content.branches.map(({ status }) => status).join() : '';

/**
 * Returns the table, cards, timeline or causal analysis of a block, or undefined if the block has to be shown as text.
 */
export function parseLiveSummaryStructuredContent(
  block: LiveSummaryBlock,
): LiveSummaryStructuredContent | undefined {
  const { content, fallback_content, translated, content_translated } = block;
  const read = readers[block.block_type];
  // False if the block is translated but its structured content is not. Such a block would mix two
  // languages, so it isn't parsed.
  const isWhole = content_translated || !translated;
  if (!read || !isWhole || block.content_format !== 'json' || !content?.trim()) return undefined;
  try {
    const document = record(JSON.parse(content));
    const shown = read(document, block);
    if (!content_translated) return shown;
    // If the translation has changed more than the texts, show the block as text.
    const original = record(JSON.parse(fallback_content ?? ''));
    // Reading the original applies the same checks to it, so an invalid original also leads to
    // undefined. Causal indices in both versions refer to the sources of this one block.
    const isFaithful =
      statusesOf(read(original, block)) === statusesOf(shown) && hasSameShape(original, document);
    return isFaithful ? shown : undefined;
  } catch {
    // Covers malformed JSON as well as a failed check, so callers need no error handling of their
    // own.
    return undefined;
  }
}
