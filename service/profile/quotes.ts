import type { EvidenceRef } from '#schema/common/v1/evidence_pb.ts';
import type { TranscriptSegment } from '#schema/agent/summary/v1/transcript_pb.ts';
import type { State } from '../core/state.ts';
import { edgesOf } from './edges.ts';
import { goalsOf } from './goals.ts';
import { relationsOf } from './relations.ts';

interface Quoting<Item> {
  of(uid: number): Item[];
  put(uid: number, id: string, item: Item): Item;
}

/** Returns the current version of a quote, or undefined if the quoted line was deleted. */
type Correction = (said: EvidenceRef) => EvidenceRef | undefined;

function correctIn<Item extends { evidence: EvidenceRef[] }>(
  collection: Quoting<Item>,
  idOf: (item: Item) => string,
  uid: number,
  correct: Correction,
) {
  for (const item of collection.of(uid)) {
    const now = item.evidence.map(correct);
    if (now.every((said, index) => said === item.evidence[index])) continue;
    const evidence = now.filter((said) => said !== undefined);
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
  correctProfile(state, uid, (said) => (said.externalId === String(momentId) ? undefined : said));

const linesOf = (text: string) => text.split('\n').map((line) => line.trim());

/**
 * Returns the new text for each line that was changed, or undefined for each line that was deleted. Compares single
 * lines, because an edited note is one segment with many lines.
 */
export function correctedLines(
  before: readonly TranscriptSegment[],
  after: readonly TranscriptSegment[],
): Map<string, string | undefined> {
  const linesBefore = new Set(before.flatMap(({ text }) => linesOf(text)));
  const linesAfter = new Set(after.flatMap(({ text }) => linesOf(text)));
  const now = new Map(after.map(({ segmentId, text }) => [segmentId, text]));
  const corrected = new Map<string, string | undefined>();
  for (const { segmentId, text } of before) {
    const textNow = now.get(segmentId) ?? '';
    const old = linesOf(text).filter((line) => line && !linesAfter.has(line));
    const next = linesOf(textNow).filter((line) => line && !linesBefore.has(line));
    // If the numbers of old and new lines differ, it's unclear which line replaces which. The quotes then stay as they
    // are.
    if (next.length === 0 || next.length === old.length)
      old.forEach((line, index) => corrected.set(line, next[index]));
    if (text.includes('\n') && text !== textNow) corrected.set(text, textNow || undefined);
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
  const correct: Correction = (said) => {
    if (said.externalId !== momentId || !corrected.has(said.quote)) return said;
    const quote = corrected.get(said.quote);
    return quote ? { ...said, quote } : undefined;
  };
  correctProfile(state, uid, correct);
}
