import { timestampMs, timestampNow } from '@bufbuild/protobuf/wkt';
import type { MomentMessage } from '#schema/vorlane/moment/v1/moment_pb.ts';
import {
  type Suggestion,
  SuggestionKind,
  SuggestionProducer,
  SuggestionSchema,
} from '#schema/vorlane/profile/v1/suggestion_pb.ts';
import { runIdOf } from '../../collections.ts';
import type { ServiceContext } from '../../controller.ts';
import { Collection } from '../../core/collection.ts';
import { yieldRegularly } from '../../core/patience.ts';
import type { Hint } from './conversationHints.ts';
import { type DecisionReason, isDecided, recordDecision } from './decisions.ts';
import type { Payload } from './hints.ts';
import { matchKnown } from './matchKnown.ts';
import { mergeHints, suggestionFrom } from './mergeHints.ts';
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

/** Stores suggestions until the user has decided on them. */
export class SuggestionBook {
  readonly log;
  readonly #collection;

  constructor(private readonly context: ServiceContext) {
    const { state, processor } = context;
    this.log = new SuggestionLog(state);
    this.#collection = new Collection(state, 'suggestion', SuggestionSchema);
    processor.whenGone.push((uid, id) => {
      const { changedIds, deletedIds } = this.removeConversation(uid, id);
      if (changedIds.length + deletedIds.length > 0) this.log.add(uid, changedIds, deletedIds, id);
    });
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

  /**
   * Returns open suggestions, newest first, up to a maximum number. Doesn't block the service, even if the search takes
   * long.
   */
  async findAll(uid: number, isMeant: (suggestion: Suggestion) => boolean, most = Infinity) {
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

  /**
   * Whether the user no longer has to decide on a suggestion: the to-do exists, the appointment is over, or the user
   * has confirmed the speaker.
   */
  #isAnswered(uid: number, suggestion: Suggestion) {
    const { payload } = suggestion;
    if (payload.case === 'todo') return this.alreadyExists(uid, suggestion);
    if (payload.case === 'scheduleEvent') {
      const { endAt } = payload.value.content ?? {};
      return endAt !== undefined && timestampMs(endAt) < Date.now();
    }
    if (payload.case !== 'voiceprint') return false;
    const { speakerMaps } = this.context.collections;
    return payload.value.occurrences.every(({ momentId, speakerId }) =>
      speakerMaps.find(uid, runIdOf(momentId))?.confirmedSpeakerIds.includes(speakerId),
    );
  }

  /** Whether the user already has what was suggested, for example because they have created it themselves. */
  alreadyExists = (uid: number, { payload, evidence }: Suggestion) =>
    matchKnown(this.context.state, uid, payload, evidence.at(-1)?.occurredAt) === 'known';

  /** Closes suggestions that the user has accepted or dismissed. Returns the ids of those that were open. */
  close(uid: number, ids: string[], reason: DecisionReason) {
    const openIds = ids.filter((id) => this.find(uid, id));
    this.context.state.transact(() => {
      for (const id of openIds) {
        recordDecision(this.context.state, uid, this.#collection.get(uid, id), reason);
        this.#collection.delete(uid, id);
      }
    });
    if (openIds.length > 0) this.log.add(uid, [], openIds);
    return openIds;
  }

  /** Deletes a suggestion that can no longer be carried out. A later conversation may lead to the same suggestion. */
  withdraw(uid: number, id: string) {
    this.#collection.delete(uid, id);
    this.log.add(uid, [], [id]);
  }

  /**
   * Removes a conversation from the suggestions that are based on it. Deletes suggestions that have no other
   * conversation.
   */
  removeConversation(
    uid: number,
    momentId: bigint,
    isMeant: (suggestion: Suggestion) => boolean = () => true,
  ) {
    const changedIds: string[] = [];
    const deletedIds: string[] = [];
    for (const suggestion of this.#collection.of(uid).filter(isMeant)) {
      const { suggestionId, evidence: before } = suggestion;
      const evidence = before.filter(({ externalId }) => externalId !== String(momentId));
      if (evidence.length === 0) {
        this.#collection.delete(uid, suggestionId);
        deletedIds.push(suggestionId);
      } else if (evidence.length < before.length) {
        this.#put(uid, { ...suggestion, evidence });
        changedIds.push(suggestionId);
      }
    }
    return { changedIds, deletedIds };
  }

  /**
   * Stores a suggestion for `hints`, which come from one conversation and have the same subject. If the suggestion
   * already exists, the hints replace what this conversation has contributed earlier. Returns the suggestion's id if
   * the user should see a change.
   */
  suggest(
    uid: number,
    moment: MomentMessage,
    dedupeKey: string,
    hints: readonly Hint[],
  ): string | undefined {
    const { payload } = hints[0]!;
    const said = { externalId: String(moment.id), occurredAt: moment.occurredAt };
    if (isDecided(this.context.state, uid, said, payload, dedupeKey)) return undefined;
    const earlier = this.#collection.with({ dedupeKey }).find((found) => found.uid === uid)?.item;
    if (!earlier) return this.#add(uid, dedupeKey, moment, hints);
    const evidence = this.find(uid, earlier.suggestionId)?.evidence ?? [];
    const merged = mergeHints({ ...earlier, evidence }, moment, hints);
    if (merged) this.#put(uid, merged.suggestion);
    return merged?.isVisibleChange ? earlier.suggestionId : undefined;
  }

  #add(uid: number, dedupeKey: string, moment: MomentMessage, hints: readonly Hint[]) {
    const { state } = this.context;
    const { payload } = hints[0]!;
    const match = matchKnown(state, uid, payload, moment.occurredAt);
    if (match === 'known') return undefined;
    const suggestionId = `suggestion-${state.nextId('suggestion')}`;
    const now = timestampNow();
    this.#put(uid, {
      ...suggestionFrom(moment, hints),
      suggestionId,
      kind: kinds[payload.case!],
      dedupeKey,
      producers: [SuggestionProducer.SUMMARY],
      firstSuggestedAt: now,
      updatedAt: now,
      etag: '1',
      ...match,
    });
    return suggestionId;
  }

  #put(uid: number, suggestion: Suggestion) {
    this.#collection.put(uid, suggestion.suggestionId, suggestion);
  }
}
