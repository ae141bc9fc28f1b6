import { markdownPlainText } from '../markdown/markdownPlainText.ts';

/** What a summary rests on: a sentence, and where it was said. */
interface Evidence {
  text: string;
  locator?: { kind: string; segment_id?: string };
}

/** A place in a transcript: one of its segments, or a sentence that somebody quotes. */
export type TranscriptAnchor =
  | { kind: 'segment'; segment_id: string }
  | { kind: 'quote'; text: string };

const shortestQuote = 6;
const longestPrefix = 40;

/**
 * Quotes are compared without white space, which transcription and summary set differently, and without signs of Markdown
 * and the numbers of items, which a page doesn't show.
 */
const normalizeQuote = (text: string): string =>
  markdownPlainText(text.replace(/^\s*\d+\.\s+/gm, ''))
    .replace(/[\s*_~`>#|]+/g, '')
    .toLowerCase();

/** The line that a quote was taken from, or -1. Summaries change the ends of what they quote, so its beginning decides. */
export function matchQuoteLine(lines: readonly string[], quote: string): number {
  const wanted = normalizeQuote(quote);
  const candidates = lines.map(normalizeQuote);
  for (let length = Math.min(wanted.length, longestPrefix); length >= shortestQuote; length--) {
    const prefix = wanted.slice(0, length);
    const line = candidates.findIndex((each) => each.includes(prefix));
    if (line >= 0) return line;
  }
  return -1;
}

/** Where the transcript holds a piece of evidence. */
export function anchorsOfSource({ text, locator }: Evidence): TranscriptAnchor[] {
  const anchors: TranscriptAnchor[] = [];
  if (locator?.kind === 'transcript' && locator.segment_id)
    anchors.push({ kind: 'segment', segment_id: locator.segment_id });
  if (normalizeQuote(text).length >= shortestQuote) anchors.push({ kind: 'quote', text });
  return anchors;
}

/** The places of several pieces of evidence, each once, with the exact ones first. */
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

/** The first row that an anchor leads to, or -1. Segments come before quotes. */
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
