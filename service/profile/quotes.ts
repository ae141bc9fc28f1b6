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

/** What is left of something that was said: the same, nothing, or other words. */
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

/** Takes away what was said in a conversation that is gone, from all that the user's profile rests on it. */
export const forgetQuotes = (state: State, uid: number, momentId: bigint): void =>
  correctProfile(state, uid, (said) => (said.externalId === String(momentId) ? undefined : said));

/** What became of the lines that nobody says any more; nothing of those that were deleted. */
export function correctedLines(
  before: readonly TranscriptSegment[],
  after: readonly TranscriptSegment[],
): Map<string, string | undefined> {
  const now = new Map(after.map(({ segmentId, text }) => [segmentId, text]));
  const left = new Set(now.values());
  const changed = before.filter(({ text }) => !left.has(text));
  return new Map(changed.map(({ segmentId, text }) => [text, now.get(segmentId)]));
}

/** Lets the profile quote the lines of a conversation as they are now. What is suggested is read anew from them. */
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
