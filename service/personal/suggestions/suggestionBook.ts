import { isDeepStrictEqual } from 'node:util';
import { timestampMs, timestampNow } from '@bufbuild/protobuf/wkt';
import { type EvidenceRef, EvidenceRefSource } from '#schema/common/v1/evidence_pb.ts';
import { create } from '#schema/runtime.ts';
import type { MomentMessage } from '#schema/vorlane/moment/v1/moment_pb.ts';
import {
  type Suggestion,
  SuggestionKind,
  SuggestionProducer,
  SuggestionSchema,
} from '#schema/vorlane/profile/v1/suggestion_pb.ts';
import type { ServiceContext } from '../../controller.ts';
import { nextEtag } from '../../core/etags.ts';
import { yieldRegularly } from '../../core/patience.ts';
import { Collection } from '../../core/collection.ts';
import type { Hint } from './conversationHints.ts';
import type { Payload } from './hints.ts';
import { matchKnown } from './matchKnown.ts';
import { isSettled, noteSettled, type Reason } from './settledSuggestions.ts';
import { SuggestionLog } from './suggestionLog.ts';

const kinds: Record<NonNullable<Payload['case']>, SuggestionKind> = {
  relation: SuggestionKind.PROFILE_RELATION,
  hotword: SuggestionKind.USER_HOTWORD,
  todo: SuggestionKind.USER_TODO,
  relationEdge: SuggestionKind.PROFILE_RELATION_EDGE,
  scheduleEvent: SuggestionKind.SCHEDULE_EVENT,
  voiceprint: SuggestionKind.VOICEPRINT,
  goal: SuggestionKind.PROFILE_GOAL,
};

/** Limit for the quotes that are stored with a suggestion or a person. Without a limit, they could fill the disk. */
export const mostMentions = 100;

/** Returns a suggestion with the content of the first hint and the quotes of all hints. */
function suggestionFrom(
  { id, occurredAt }: MomentMessage,
  hints: readonly Hint[],
  most = mostMentions,
): Suggestion {
  const quotes = [...new Set(hints.map(({ quote }) => quote))].slice(0, most);
  const said = { source: EvidenceRefSource.VORLANE_MOMENT, externalId: String(id), occurredAt };
  return create(SuggestionSchema, {
    payload: hints[0]!.payload,
    evidence: quotes.map((quote) => ({ ...said, quote })),
  });
}

/** Stores suggestions until the user has decided on them. */
export class SuggestionBook {
  readonly log;
  readonly #collection;

  constructor(private readonly context: ServiceContext) {
    const { state, processor } = context;
    this.log = new SuggestionLog(state);
    this.#collection = new Collection(state, 'suggestion', SuggestionSchema);
    processor.whenGone.push((uid, id) => this.#forget(uid, id));
  }

  /** Returns an open suggestion, or undefined if all conversations on which it was based were deleted. */
  find(uid: number, id: string): Suggestion | undefined {
    const found = this.#collection.find(uid, id);
    if (!found) return undefined;
    const { moments } = this.context.collections;
    const evidence = found.evidence.filter(({ externalId }) => moments.find(uid, externalId));
    const [first] = evidence;
    if (!first) return undefined;
    const sourceMomentId = BigInt(first.externalId);
    return { ...found, evidence, mentionCount: evidence.length, sourceMomentId };
  }

  /** Removes a deleted conversation from all suggestions, and informs the clients that show them. */
  #forget(uid: number, momentId: bigint) {
    const { left, gone } = this.takeBack(uid, momentId, () => true);
    if (left.length + gone.length > 0) this.log.add(uid, left, gone, momentId);
  }

  /**
   * Removes a conversation from the suggestions that are based on it. Deletes suggestions that have no other
   * conversation.
   */
  takeBack(uid: number, momentId: bigint, isMeant: (suggestion: Suggestion) => boolean) {
    const remainingIds: string[] = [];
    const withdrawnIds: string[] = [];
    for (const suggestion of this.#collection.of(uid).filter(isMeant)) {
      const { suggestionId: id, evidence: before } = suggestion;
      const evidence = before.filter(({ externalId }) => externalId !== String(momentId));
      const isSame = before.length > 0 && evidence.length === before.length;
      if (isSame) continue;
      if (evidence.length > 0) remainingIds.push(this.#put(uid, { ...suggestion, evidence }));
      else {
        withdrawnIds.push(id);
        this.#collection.delete(uid, id);
      }
    }
    return { left: remainingIds, gone: withdrawnIds };
  }

  /**
   * Whether the user no longer has to decide on a suggestion: the to-do exists, the appointment is over, or the user
   * has confirmed the speaker.
   */
  #isAnswered(uid: number, suggestion: Suggestion) {
    const { payload } = suggestion;
    if (payload.case === 'todo') return this.isKnown(uid, suggestion);
    if (payload.case === 'scheduleEvent') {
      const { endAt } = payload.value.content ?? {};
      return endAt !== undefined && timestampMs(endAt) < Date.now();
    }
    if (payload.case !== 'voiceprint') return false;
    const { moments, speakerMaps } = this.context.collections;
    return payload.value.occurrences.every(({ momentId, speakerId }) => {
      const runId = moments.find(uid, momentId)?.moment?.summaryRunId;
      const map = runId ? speakerMaps.find(uid, runId) : undefined;
      return map?.confirmedSpeakerIds.includes(speakerId);
    });
  }

  /**
   * Returns open suggestions, newest first, up to a maximum number. Doesn't block the service, even if the search takes
   * long.
   */
  async asked(uid: number, isMeant: (suggestion: Suggestion) => boolean, most = Infinity) {
    const nextTurn = yieldRegularly();
    const found = [];
    for (const id of this.#collection.ids(uid).reverse()) {
      const suggestion = this.find(uid, id);
      if (suggestion && isMeant(suggestion) && !this.#isAnswered(uid, suggestion))
        found.push(suggestion);
      if (found.length === most) break;
      await nextTurn();
    }
    return found;
  }

  /** Whether the user already has what was suggested, for example because they have created it themselves. */
  isKnown = (uid: number, { payload, evidence }: Suggestion) =>
    matchKnown(this.context.state, uid, payload, evidence.at(-1)?.occurredAt) === 'known';

  settle(uid: number, ids: string[], reason: Reason) {
    const open = ids.filter((id) => this.find(uid, id));
    this.context.state.withBackup(() => {
      for (const id of open) {
        noteSettled(this.context.state, uid, this.#collection.get(uid, id), reason);
        this.#collection.delete(uid, id);
      }
    });
    if (open.length > 0) this.log.add(uid, [], open);
    return open;
  }

  /** Deletes a suggestion that can no longer be carried out. A later conversation may lead to the same suggestion. */
  withdraw(uid: number, id: string) {
    this.#collection.delete(uid, id);
    this.log.add(uid, [], [id]);
  }

  /**
   * Stores a suggestion for `hints`, which come from one conversation and have the same subject. If the suggestion
   * already exists, the hints replace what this conversation has contributed earlier. Returns the suggestion's id if
   * the user should see a change.
   */
  note(
    uid: number,
    moment: MomentMessage,
    dedupeKey: string,
    hints: readonly Hint[],
  ): string | undefined {
    const { payload } = hints[0]!;
    const said = { externalId: String(moment.id), occurredAt: moment.occurredAt };
    if (isSettled(this.context.state, uid, said, payload, dedupeKey)) return undefined;
    const earlier = this.#collection.with({ dedupeKey }).find((found) => found.uid === uid)?.item;
    return earlier
      ? this.#update(uid, earlier, moment, hints)
      : this.#add(uid, dedupeKey, moment, hints);
  }

  #add(uid: number, dedupeKey: string, moment: MomentMessage, hints: readonly Hint[]) {
    const { state } = this.context;
    const { payload } = hints[0]!;
    const match = matchKnown(state, uid, payload, moment.occurredAt);
    if (match === 'known') return undefined;
    const now = timestampNow();
    return this.#put(uid, {
      ...suggestionFrom(moment, hints),
      suggestionId: `suggestion-${state.nextId('suggestion')}`,
      kind: kinds[payload.case!],
      dedupeKey,
      producers: [SuggestionProducer.SUMMARY],
      firstSuggestedAt: now,
      updatedAt: now,
      etag: '1',
      ...match,
    });
  }

  #update(uid: number, earlier: Suggestion, moment: MomentMessage, hints: readonly Hint[]) {
    const evidenceBefore = this.find(uid, earlier.suggestionId)?.evidence ?? [];
    const isHere = ({ externalId }: EvidenceRef) => externalId === String(moment.id);
    const elsewhere = evidenceBefore.filter((each) => !isHere(each));
    const { payload, evidence } = suggestionFrom(moment, hints, mostMentions - elsewhere.length);
    if (payload.case === 'voiceprint') {
      this.#put(uid, { ...earlier, payload, evidence });
      return undefined;
    }
    const quotesOf = (said: EvidenceRef[]) => said.map(({ quote }) => quote);
    if (isDeepStrictEqual(quotesOf(evidence), quotesOf(evidenceBefore.filter(isHere)))) {
      // The new summary of the conversation contains a task for this promise, so store the reference to the task.
      if (payload.case === 'todo' && isHere(evidenceBefore.at(-1)!))
        this.#put(uid, { ...earlier, payload });
      return undefined;
    }
    // The user may have made the same promise again for another time, so use the newest version.
    const isPromise = payload.case === 'todo' || payload.case === 'scheduleEvent';
    return this.#put(uid, {
      ...earlier,
      payload: isPromise ? payload : earlier.payload,
      evidence: [...elsewhere, ...evidence],
      updatedAt: timestampNow(),
      etag: nextEtag(earlier),
    });
  }

  #put(uid: number, suggestion: Suggestion) {
    return this.#collection.put(uid, suggestion.suggestionId, suggestion).suggestionId;
  }
}
