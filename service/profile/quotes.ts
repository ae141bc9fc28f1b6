import type { TranscriptSegment } from '#schema/agent/summary/v1/transcript_pb.ts';
import type { EvidenceRef } from '#schema/common/v1/evidence_pb.ts';
import type { State } from '../core/state.ts';
import { edgesOf } from './edges.ts';
import { goalsOf } from './goals.ts';
import { relationsOf } from './relations.ts';

/** A collection whose items contain quotes. */
interface QuotingCollection<Item> {
  of(uid: number): Item[];
  put(uid: number, id: string, item: Item): Item;
}

/** Returns the current version of a quote, or undefined if the quoted line was deleted. */
type Correction = (quote: EvidenceRef) => EvidenceRef | undefined;

function correctIn<Item extends { evidence: EvidenceRef[] }>(
  collection: QuotingCollection<Item>,
  idOf: (item: Item) => string,
  uid: number,
  correct: Correction,
) {
  for (const item of collection.of(uid)) {
    const corrected = item.evidence.map(correct);
    const isUnchanged = corrected.every((quote, index) => quote === item.evidence[index]);
    if (isUnchanged) continue;
    const evidence = corrected.filter((quote) => quote !== undefined);
    collection.put(uid, idOf(item), { ...item, evidence });
  }
}

function correctProfile(state: State, uid: number, correct: Correction) {
  correctIn(relationsOf(state), ({ relationId }) => relationId, uid, correct);
  correctIn(edgesOf(state), ({ edgeId }) => edgeId, uid, correct);
  correctIn(goalsOf(state), ({ goalId }) => goalId, uid, correct);
}

/** Removes quotes of a deleted conversation from the user's profile. */
export const forgetQuotes = (state: State, uid: number, momentId: bigint): void =>
  correctProfile(state, uid, (quote) =>
    quote.externalId === String(momentId) ? undefined : quote,
  );

const linesOf = (text: string) => text.split('\n').map((line) => line.trim());

/**
 * Returns the new text for each line that was changed, or undefined for each line that was deleted. Compares single
 * lines, because an edited note is one segment with many lines.
 */
export function correctedLines(
  before: readonly TranscriptSegment[],
  after: readonly TranscriptSegment[],
): Map<string, string | undefined> {
  const allLinesBefore = new Set(before.flatMap(({ text }) => linesOf(text)));
  const allLinesAfter = new Set(after.flatMap(({ text }) => linesOf(text)));
  const textsAfter = new Map(after.map(({ segmentId, text }) => [segmentId, text]));
  const corrected = new Map<string, string | undefined>();
  for (const { segmentId, text } of before) {
    const textAfter = textsAfter.get(segmentId) ?? '';
    const removedLines = linesOf(text).filter((line) => line && !allLinesAfter.has(line));
    const addedLines = linesOf(textAfter).filter((line) => line && !allLinesBefore.has(line));
    // If the numbers of removed and added lines differ, it's unclear which line replaces which. The quotes then stay as
    // they are.
    if (addedLines.length === 0 || addedLines.length === removedLines.length)
      removedLines.forEach((line, index) => corrected.set(line, addedLines[index]));
    // A quote can also be the whole text of a note.
    if (text.includes('\n') && text !== textAfter) corrected.set(text, textAfter || undefined);
  }
  return corrected;
}

/** Updates the profile's quotes from a conversation after its transcript was edited. */
export function correctQuotes(
  state: State,
  uid: number,
  momentId: string,
  corrected: ReadonlyMap<string, string | undefined>,
): void {
  if (corrected.size === 0) return;
  const correct: Correction = (evidence) => {
    if (evidence.externalId !== momentId || !corrected.has(evidence.quote)) return evidence;
    const quote = corrected.get(evidence.quote);
    return quote ? { ...evidence, quote } : undefined;
  };
  correctProfile(state, uid, correct);
}
