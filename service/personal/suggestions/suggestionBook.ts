import { isDeepStrictEqual } from 'node:util';
import type { MessageInitShape } from '@bufbuild/protobuf';
import { timestampMs, timestampNow } from '@bufbuild/protobuf/wkt';
import { EvidenceRefSchema, EvidenceRefSource } from '#schema/common/v1/evidence_pb.ts';
import { create } from '#schema/runtime.ts';
import { singleFlight } from '#base/singleFlight.ts';
import type { MomentMessage } from '#schema/vorlane/moment/v1/moment_pb.ts';
import type { ProfileRelation } from '#schema/vorlane/profile/v1/relation_pb.ts';
import {
  type Suggestion,
  SuggestionKind,
  SuggestionProducer,
  SuggestionSchema,
} from '#schema/vorlane/profile/v1/suggestion_pb.ts';
import type { ServiceContext } from '../../controller.ts';
import { nextEtag } from '../../core/etags.ts';
import { yieldRegularly, waitAWhile } from '../../core/patience.ts';
import { Collection } from '../../core/collection.ts';
import { relationsOf } from '../../profile/relations.ts';
import { conversationHints, type Hint } from './conversationHints.ts';
import type { Payload } from './hints.ts';
import { matchKnown, personCalled } from './matchKnown.ts';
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

/**
 * Records which version of a conversation was searched for suggestions. If its words or speakers change, the
 * conversation is searched again.
 */
interface Reading {
  uid: number;
  revision?: string;
}

/** Limit for the quotes that are stored with a suggestion or a person. Without a limit, they could fill the disk. */
const mostMentions = 100;

/** Finds suggestions in conversations, and stores them until the user has decided on them. */
export class SuggestionBook {
  readonly log;
  readonly #collection;
  readonly #read;
  /** Number of the last database change that was processed for each user. */
  readonly #progress;

  constructor(private readonly context: ServiceContext) {
    const { state, processor } = context;
    this.log = new SuggestionLog(state);
    this.#collection = new Collection(state, 'suggestion', SuggestionSchema);
    this.#read = state.table<Reading>('moment_read_for_suggestions');
    this.#progress = state.table<{ uid: number; change: number }>('changes_read_for_suggestions');
    processor.whenDone.push((uid, id) => this.#readMoment(uid, id));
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
    const { left, gone } = this.#takeBack(uid, momentId, () => true);
    if (left.length + gone.length > 0) this.log.add(uid, left, gone, momentId);
  }

  /**
   * Removes a conversation from the suggestions that are based on it. Deletes suggestions that have no other
   * conversation.
   */
  #takeBack(uid: number, momentId: bigint, isMeant: (suggestion: Suggestion) => boolean) {
    const left: string[] = [];
    const gone: string[] = [];
    for (const suggestion of this.#collection.of(uid).filter(isMeant)) {
      const { suggestionId: id, evidence: before } = suggestion;
      const evidence = before.filter(({ externalId }) => externalId !== String(momentId));
      const isSame = before.length > 0 && evidence.length === before.length;
      if (isSame) continue;
      if (evidence.length > 0) left.push(this.#put(uid, { ...suggestion, evidence }));
      else {
        gone.push(id);
        this.#collection.delete(uid, id);
      }
    }
    return { left, gone };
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
   * Searches the user's new conversations for suggestions. If this takes too long, the client gets the remaining
   * suggestions as events.
   */
  readAll = (uid: number) => waitAWhile(this.#readOn(uid));

  readonly #readOn = singleFlight(async (uid: number) => {
    const { state } = this.context;
    const nextTurn = yieldRegularly();
    let { change = 0 } = this.#progress.get(uid) ?? {};
    for (;;) {
      const changes = state.changesSince(change, 500);
      if (changes.length === 0) return;
      for (const { id, owner, isOutdated } of changes) {
        if (owner === uid && !isOutdated) this.#readAgain(uid, BigInt(id));
        await nextTurn();
        if (state.isClosed || state.isForgotten(uid)) return;
      }
      change = changes.at(-1)!.change;
      this.#progress.put(uid, { uid, change });
    }
  }, String);

  #readAgain(uid: number, id: bigint) {
    const { summaryRunId = '' } = this.context.collections.moments.find(uid, id)?.moment ?? {};
    if (this.#read.get(id)?.revision !== this.#revisionOf(uid, id, summaryRunId))
      this.#readMoment(uid, id);
  }

  /** Returns a text that changes with the status, the words and the speakers of a conversation. */
  #revisionOf(uid: number, id: bigint, runId: string) {
    const { moments, speakerMaps } = this.context.collections;
    const { transcriptRevision, status } = moments.find(uid, id)?.moment ?? {};
    return `${status} ${transcriptRevision} ${speakerMaps.find(uid, runId)?.revision ?? ''}`;
  }

  #readMoment(uid: number, id: bigint) {
    const { moment } = this.context.collections.moments.find(uid, id) ?? {};
    // The moment may have been deleted since the change.
    if (!moment) return;
    const hints = conversationHints(this.context, uid, id);
    const revision = this.#revisionOf(uid, id, moment.summaryRunId);
    const { segments = [] } = this.context.collections.transcripts.find(uid, id) ?? {};
    const speaks = (speakerId?: string) =>
      segments.some(({ speaker }) => speaker?.speakerId === speakerId);
    // Keep the suggestion to store a voice as long as its speaker is in the transcript, even if the user has just named
    // the speaker.
    const isOutdated = ({ payload, dedupeKey }: Suggestion) =>
      !hints.has(dedupeKey) &&
      !(payload.case === 'voiceprint' && speaks(payload.value.occurrences[0]?.speakerId));
    const { changed, gone } = this.context.state.transact(() => {
      const { left, gone } = this.#read.get(id)
        ? this.#takeBack(uid, id, isOutdated)
        : { left: [], gone: [] };
      this.#read.put(id, { uid, revision });
      const noted = [...hints].flatMap(([key, same]) => this.#note(uid, moment, key, same) ?? []);
      return { changed: [...left, ...noted], gone };
    });
    if (changed.length + gone.length > 0) this.log.add(uid, changed, gone, id);
  }

  /**
   * Stores a suggestion for hints with the same subject, or updates the existing suggestion. Returns the suggestion's
   * id if the user should see a change.
   */
  #note(
    uid: number,
    { id, occurredAt }: MomentMessage,
    dedupeKey: string,
    [first, ...others]: Hint[],
  ): string | undefined {
    const { payload } = first!;
    const now = timestampNow();
    const externalId = String(id);
    const source = EvidenceRefSource.VORLANE_MOMENT;
    const person =
      payload.case === 'relation' &&
      personCalled(this.context.state, uid, payload.value.personName!);
    if (person) {
      this.#quote(uid, person, { source, externalId, quote: first!.quote, occurredAt });
      return undefined;
    }
    if (isSettled(this.context.state, uid, { externalId, occurredAt }, payload, dedupeKey))
      return undefined;
    const earlier = this.#collection.with({ dedupeKey }).find((found) => found.uid === uid)?.item;
    const match = earlier ? undefined : matchKnown(this.context.state, uid, payload, occurredAt);
    if (match === 'known') return undefined;

    const known = (earlier && this.find(uid, earlier.suggestionId)?.evidence) ?? [];
    const elsewhere = known.filter((each) => each.externalId !== externalId);
    const quotes = [...new Set([first!, ...others].map(({ quote }) => quote))].slice(
      0,
      mostMentions - elsewhere.length,
    );
    const before = known.filter((each) => !elsewhere.includes(each)).map(({ quote }) => quote);
    const { evidence, payload: heard } = create(SuggestionSchema, {
      payload,
      evidence: quotes.map((quote) => ({ source, externalId, quote, occurredAt })),
    });
    if (earlier && heard.case === 'voiceprint') {
      this.#put(uid, { ...earlier, payload: heard, evidence });
      return undefined;
    }
    if (isDeepStrictEqual(quotes, before)) {
      // The new summary of the conversation contains a task for this promise, so store the reference to the task.
      if (heard.case === 'todo' && known.at(-1)!.externalId === externalId)
        this.#put(uid, { ...earlier!, payload: heard });
      return undefined;
    }
    if (earlier)
      return this.#put(uid, {
        ...earlier,
        // The user may have made the same promise again for another time, so use the newest version.
        payload: heard.case === 'todo' || heard.case === 'scheduleEvent' ? heard : earlier.payload,
        evidence: [...elsewhere, ...evidence],
        updatedAt: now,
        etag: nextEtag(earlier),
      });
    return this.#put(
      uid,
      create(SuggestionSchema, {
        suggestionId: `suggestion-${this.context.state.nextId('suggestion')}`,
        kind: kinds[payload.case!],
        dedupeKey,
        payload,
        producers: [SuggestionProducer.SUMMARY],
        evidence,
        firstSuggestedAt: now,
        updatedAt: now,
        etag: '1',
        ...match,
      }),
    );
  }

  /**
   * Adds a quote to a person, but only one from each conversation. The etag stays the same, so that users who are
   * editing the person get no conflict.
   */
  #quote(uid: number, person: ProfileRelation, said: MessageInitShape<typeof EvidenceRefSchema>) {
    if (person.evidence.some(({ externalId }) => externalId === said.externalId)) return;
    const evidence = [...person.evidence, create(EvidenceRefSchema, said)].slice(-mostMentions);
    relationsOf(this.context.state).put(uid, person.relationId, { ...person, evidence });
  }

  #put(uid: number, suggestion: Suggestion) {
    return this.#collection.put(uid, suggestion.suggestionId, suggestion).suggestionId;
  }
}
