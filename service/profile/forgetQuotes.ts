/*
 * Keeps the quotes in a user's profile in step with the conversations they come from. Both
 * exported functions build a `Correction` and have it applied to people, edges and goals through
 * `correctIn`; `correctQuotes` covers suggestions as well. The items themselves stay, even when
 * their last quote is taken away.
 */
import type { EvidenceRef } from '#schema/common/v1/evidence_pb.ts';
import type { TranscriptSegment } from '#schema/agent/summary/v1/transcript_pb.ts';
import type { State } from '../core/state.ts';
import { suggestionsOf } from '../personal/suggestions/suggestionBook.ts';
import { edgesOf } from './edges.ts';
import { goalsOf } from './goals.ts';
import { relationsOf } from './people.ts';

/**
 * The few methods that `correctIn` needs, so that one function can serve collections of different
 * items.
 */
interface Quoting<Item> {
  of(uid: number): Item[];
  put(uid: number, id: string, item: Item): Item;
}

/** What is left of a quote from the conversation. */
type Correction = (quote: EvidenceRef) => EvidenceRef[];

function correctIn<Item extends { evidence: EvidenceRef[] }>(
  collection: Quoting<Item>,
  idOf: (item: Item) => string,
  uid: number,
  momentId: string,
  correct: Correction,
) {
  for (const item of collection.of(uid)) {
    // Items that do not quote this conversation are not written again.
    if (!item.evidence.some(({ externalId }) => externalId === momentId)) continue;
    // `flatMap` lets a correction remove a quote by returning an empty list. Quotes from other
    // conversations pass through unchanged.
    const evidence = item.evidence.flatMap((quote) =>
      quote.externalId === momentId ? correct(quote) : quote,
    );
    collection.put(uid, idOf(item), { ...item, evidence });
  }
}

function correctProfile(state: State, uid: number, momentId: string, correct: Correction) {
  correctIn(relationsOf(state), ({ relationId }) => relationId, uid, momentId, correct);
  correctIn(edgesOf(state), ({ edgeId }) => edgeId, uid, momentId, correct);
  correctIn(goalsOf(state), ({ goalId }) => goalId, uid, momentId, correct);
}

/** Takes away what was said in a conversation that is gone, from all that the user's profile rests on it. */
export const forgetQuotes = (state: State, uid: number, momentId: bigint): void =>
  correctProfile(state, uid, String(momentId), () => []);

/** Quotes the lines of a conversation as they are now, wherever the user reads them. */
export function correctQuotes(
  state: State,
  uid: number,
  momentId: string,
  before: readonly TranscriptSegment[],
  after: readonly TranscriptSegment[],
): void {
  const now = new Map(after.map(({ segmentId, text }) => [segmentId, text]));
  const said = new Set(now.values());
  // Maps each text that is no longer said anywhere to what its segment says now. If segment s1
  // changes from "Hi Tom" to "Hi Tim", the first text leads to the second; if s1 is gone, it leads
  // to undefined. A text that still occurs in any segment is left out, so quotes of it stay.
  const corrected = new Map(
    before
      .filter(({ text }) => !said.has(text))
      .map(({ segmentId, text }) => [text, now.get(segmentId)]),
  );
  if (corrected.size === 0) return;
  const correct: Correction = (evidence) => {
    // Matches only quotes that equal the whole earlier text of a line.
    if (!corrected.has(evidence.quote)) return [evidence];
    const quote = corrected.get(evidence.quote);
    // Without a new text there is nothing left to quote, so the evidence is dropped.
    return quote ? [{ ...evidence, quote }] : [];
  };
  correctProfile(state, uid, momentId, correct);
  correctIn(suggestionsOf(state), ({ suggestionId }) => suggestionId, uid, momentId, correct);
}
