import { joinedLetter } from '#base/unspaced.ts';
import { markdownPlainText } from '../markdown/markdownPlainText.ts';

/** A sentence on which a summary is based, and where in the transcript it was said. */
interface Evidence {
  text: string;
  locator?: { kind: string; segment_id?: string };
}

/** A place in a transcript: one of its segments, or a quoted sentence. */
export type TranscriptAnchor =
  | { kind: 'segment'; segment_id: string }
  | { kind: 'quote'; text: string };

const shortestQuote = 6;
const longestPrefix = 40;

/** Removes Markdown, the numbers of list items, and capital letters. */
const plainQuote = (text: string): string =>
  markdownPlainText(text.replace(/^\s*\d+\.\s+/gm, '')).toLowerCase();

/** Removes everything in which a quote may differ from the transcript. */
const normalizeQuote = (text: string): string => plainQuote(text).replace(/[\s*_~`>#|]+/g, '');

const word = new RegExp(
  String.raw`${joinedLetter.source}|(?:(?!${joinedLetter.source})[^\s\p{P}])+`,
  'gu',
);

/** Returns the words of a text, each between two spaces, so that "90" isn't found in "900". */
const spacedWords = (text: string): string =>
  ` ${(plainQuote(text).match(word) ?? []).map((each) => `${each} `).join('')}`;

/** Whether a text contains all words of a quote, in the same order. */
export const containsQuote = (text: string, quote: string): boolean =>
  spacedWords(text).includes(spacedWords(quote));

/**
 * Returns the index of the line that contains a quote, or -1. Summaries often change the end of a quote, so only its
 * beginning has to match.
 */
export function matchQuoteLine(lines: readonly string[], quote: string): number {
  const normalizedQuote = normalizeQuote(quote);
  const candidates = lines.map(normalizeQuote);
  for (
    let length = Math.min(normalizedQuote.length, longestPrefix);
    length >= shortestQuote;
    length--
  ) {
    const prefix = normalizedQuote.slice(0, length);
    const line = candidates.findIndex((each) => each.includes(prefix));
    if (line >= 0) return line;
  }
  return -1;
}

/** Returns the places in the transcript at which a piece of evidence can be found. */
export function anchorsOfSource({ text, locator }: Evidence): TranscriptAnchor[] {
  const anchors: TranscriptAnchor[] = [];
  if (locator?.kind === 'transcript' && locator.segment_id)
    anchors.push({ kind: 'segment', segment_id: locator.segment_id });
  if (normalizeQuote(text).length >= shortestQuote) anchors.push({ kind: 'quote', text });
  return anchors;
}

/**
 * Returns the places of several pieces of evidence, each only once. Segments come first, because they are more exact
 * than quotes.
 */
export function anchorsOfSources(sources: readonly Evidence[]): TranscriptAnchor[] {
  const segments = new Map<string, TranscriptAnchor>();
  const quotes = new Map<string, TranscriptAnchor>();
  for (const anchor of sources.flatMap(anchorsOfSource)) {
    const [found, key] =
      anchor.kind === 'segment'
        ? [segments, anchor.segment_id]
        : [quotes, normalizeQuote(anchor.text)];
    if (!found.has(key)) found.set(key, anchor);
  }
  return [...segments.values(), ...quotes.values()];
}

/** Returns the index of the first row that matches an anchor, or -1. Segments are tried before quotes. */
export function findAnchorIndex(
  rows: readonly { segment_id?: string; text: string }[],
  anchors: readonly TranscriptAnchor[],
): number {
  for (const anchor of anchors) {
    if (anchor.kind !== 'segment') continue;
    const row = rows.findIndex(({ segment_id }) => segment_id === anchor.segment_id);
    if (row >= 0) return row;
  }
  for (const anchor of anchors) {
    if (anchor.kind !== 'quote') continue;
    const row = matchQuoteLine(
      rows.map(({ text }) => text),
      anchor.text,
    );
    if (row >= 0) return row;
  }
  return -1;
}
