import { isDeepStrictEqual } from 'node:util';
import type { MessageInitShape } from '@bufbuild/protobuf';
import { type Timestamp, timestampMs, timestampNow } from '@bufbuild/protobuf/wkt';
import { EvidenceRefSchema, EvidenceRefSource } from '#schema/common/v1/evidence_pb.ts';
import { SpeakerSubject } from '#schema/agent/summary/v1/speaker_pb.ts';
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
import { SuggestionSkipReason } from '#schema/vorlane/profile/v1/suggestion_action_pb.ts';
import type { ServiceContext } from '../../controller.ts';
import { nextEtag } from '../../core/etags.ts';
import { yieldRegularly, waitAWhile } from '../../core/patience.ts';
import { Collection } from '../../core/collection.ts';
import type { State } from '../../core/state.ts';
import { relationsOf } from '../../profile/relations.ts';
import { userOf } from '../../projects/access.ts';
import { isNameless, speakerReviewOf } from '../../speakerReviews.ts';
import { nameSpeakers } from '../../summary/nameSpeakers.ts';
import { hintsIn, type Payload } from './hints.ts';
import { matchKnown, personCalled } from './matchKnown.ts';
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

interface Hint {
  payload: Payload;
  quote: string;
}

/** What makes two hints the same: what they are about, not how it was said. */
function subjectOf({ case: kind, value }: Payload): string {
  switch (kind) {
    case 'relation':
      return value.personName!;
    case 'hotword':
      return value.phrase!;
    case 'relationEdge':
      return `${value.fromPersonName} ${value.toPersonName}`;
    case 'voiceprint':
      return `${value.occurrences![0]!.momentId} ${value.occurrences![0]!.speakerId}`;
    default:
      return value!.content!.title!;
  }
}

/** A conversation is read again when its words or speakers have changed. */
interface Reading {
  uid: number;
  revision?: string;
}

/** So often something is counted, and no more: its reasons would fill the disk. */
const mostMentions = 100;

const keyOf = (payload: Payload) => `${payload.case} ${subjectOf(payload).toLowerCase()}`;

type Reason = SuggestionSkipReason.ALREADY_ACCEPTED | SuggestionSkipReason.DISMISSED;

/** What the user has decided about. Its words are gone, but it is not suggested again. */
interface Settled {
  uid: number;
  reason: Reason;
  /** A digest of what makes two hints the same. Earlier versions kept the suggestion in its place. */
  subject?: string;
  /** The conversations that it rested on. A promise may be made again in a later one. */
  momentIds?: string[];
  /** Of a person whom the user has deleted, when: they may come again in a later conversation. */
  deletedAt?: number;
}

const settledIn = (state: State) => state.table<Settled>('settled_suggestion');

const digestOf = (state: State, uid: number, dedupeKey: string) =>
  state.sign('suggestion', `${uid} ${dedupeKey}`);

/** Suggests nobody again whom the user has just deleted, whatever is corrected in the conversations with them. */
export function settlePerson(state: State, uid: number, names: string[]): void {
  for (const personName of names) {
    const subject = digestOf(state, uid, keyOf({ case: 'relation', value: { personName } }));
    const reason = SuggestionSkipReason.DISMISSED;
    settledIn(state).put(`person ${subject}`, { uid, reason, subject, deletedAt: Date.now() });
  }
}

/** What the service suggests to its users, and what they have decided about it. */
export class SuggestionBook {
  readonly log;
  readonly #collection;
  readonly #settled;
  readonly #read;
  /** The last change that was looked at for each user. */
  readonly #progress;

  constructor(private readonly context: ServiceContext) {
    const { state, processor } = context;
    this.log = new SuggestionLog(state);
    this.#collection = new Collection(state, 'suggestion', SuggestionSchema);
    this.#settled = settledIn(state);
    this.#read = state.table<Reading>('moment_read_for_suggestions');
    this.#progress = state.table<{ uid: number; change: number }>('changes_read_for_suggestions');
    processor.whenDone.push((uid, id) => this.#readMoment(uid, id));
    processor.whenGone.push((uid, id) => this.#forget(uid, id));
  }

  /** The suggestion, if it is still to be decided. It rests on conversations, and goes with the last of them. */
  find(uid: number, id: string): Suggestion | undefined {
    const found = this.#settled.get(id) ? undefined : this.#collection.find(uid, id);
    if (!found) return undefined;
    const { moments } = this.context.collections;
    const evidence = found.evidence.filter(({ externalId }) => moments.find(uid, externalId));
    const [first] = evidence;
    if (!first) return undefined;
    const sourceMomentId = BigInt(first.externalId);
    return { ...found, evidence, mentionCount: evidence.length, sourceMomentId };
  }

  /** Whoever sees what rested on a conversation learns that it is gone, or says less. */
  #forget(uid: number, momentId: bigint) {
    const { left, gone } = this.#takeBack(uid, momentId, () => true);
    if (left.length + gone.length > 0) this.log.tell(uid, left, gone, momentId);
  }

  /** Takes a conversation away from what rests on it, and what rests on nothing then. */
  #takeBack(uid: number, momentId: bigint, isMeant: (suggestion: Suggestion) => boolean) {
    const left: string[] = [];
    const gone: string[] = [];
    for (const suggestion of this.#collection.of(uid).filter(isMeant)) {
      const { suggestionId: id, evidence: before } = suggestion;
      const evidence = before.filter(({ externalId }) => externalId !== String(momentId));
      const isSame = before.length > 0 && evidence.length === before.length;
      if (isSame || this.#settled.get(id)) continue;
      if (evidence.length > 0) left.push(this.#put(uid, { ...suggestion, evidence }));
      else {
        gone.push(id);
        this.#collection.delete(uid, id);
      }
    }
    return { left, gone };
  }

  /** Whose voice it is, the service asks no longer once the user has said who speaks, nor about what is over. */
  #isAnswered(uid: number, { payload }: Suggestion) {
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

  /** What the service still asks about, the newest first, until as many are found. Others have their turns meanwhile. */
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

  /** Why a suggestion is no longer open. */
  reasonOf = (id: string) => this.#settled.get(id)?.reason ?? SuggestionSkipReason.RESOURCE_MISSING;

  /** Whether the user has meanwhile got by themselves what was suggested. */
  isKnown = (uid: number, { payload, evidence }: Suggestion) =>
    matchKnown(this.context.state, uid, payload, evidence.at(-1)?.occurredAt) === 'known';

  settle(uid: number, ids: string[], reason: Reason) {
    const open = ids.filter((id) => this.find(uid, id));
    this.context.state.forGood(() => {
      for (const id of open) {
        const { dedupeKey, evidence } = this.#collection.get(uid, id);
        const subject = digestOf(this.context.state, uid, dedupeKey);
        const momentIds = [...new Set(evidence.map(({ externalId }) => externalId))];
        this.#settled.put(id, { uid, reason, subject, momentIds });
        this.#collection.delete(uid, id);
      }
    });
    if (open.length > 0) this.log.tell(uid, [], open);
    return open;
  }

  /** Takes back what can no longer be done. Should it be spoken of again, it is suggested anew. */
  withdraw(uid: number, id: string) {
    this.#collection.delete(uid, id);
    this.log.tell(uid, [], [id]);
  }

  /** Reads what was said before anybody read it for suggestions. Of what takes longer, the events tell. */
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

  /** What its words and speakers are now. */
  #revisionOf(uid: number, id: bigint, runId: string) {
    const { moments, speakerMaps } = this.context.collections;
    const { transcriptRevision, status } = moments.find(uid, id)?.moment ?? {};
    return `${status} ${transcriptRevision} ${speakerMaps.find(uid, runId)?.revision ?? ''}`;
  }

  #readMoment(uid: number, id: bigint) {
    const { moment } = this.context.collections.moments.find(uid, id) ?? {};
    // It was deleted meanwhile.
    if (!moment) return;
    const hints = new Map<string, Hint[]>();
    for (const hint of this.#hintsIn(uid, id)) {
      const same = hints.get(keyOf(hint.payload));
      if (same) same.push(hint);
      else hints.set(keyOf(hint.payload), [hint]);
    }
    const revision = this.#revisionOf(uid, id, moment.summaryRunId);
    const { segments = [] } = this.context.collections.transcripts.find(uid, id) ?? {};
    const speaks = (speakerId?: string) =>
      segments.some(({ speaker }) => speaker?.speakerId === speakerId);
    // Whoever has just named a speaker may still keep the voice.
    const isOutdated = ({ payload, dedupeKey }: Suggestion) =>
      !hints.has(dedupeKey) &&
      !(payload.case === 'voiceprint' && speaks(payload.value.occurrences[0]?.speakerId));
    const { told, gone } = this.context.state.together(() => {
      const { left, gone } = this.#read.get(id)
        ? this.#takeBack(uid, id, isOutdated)
        : { left: [], gone: [] };
      this.#read.put(id, { uid, revision });
      const noted = [...hints].flatMap(([key, same]) => this.#note(uid, moment, key, same) ?? []);
      return { told: [...left, ...noted], gone };
    });
    if (told.length + gone.length > 0) this.log.tell(uid, told, gone, id);
  }

  #hintsIn(uid: number, id: bigint): Hint[] {
    const { collections } = this.context;
    const transcript = collections.transcripts.find(uid, id);
    const map = transcript && collections.speakerMaps.find(uid, transcript.runId);
    const lines = transcript && map ? nameSpeakers(transcript.segments, map) : [];
    const { SELF, OTHER } = SpeakerSubject;
    const names = map?.speakers.map(({ displayName }) => displayName);
    const ownName = userOf(this.context.state, uid)?.displayName;
    const { occurredAt } = collections.moments.get(uid, id).moment!;
    const saidAt = occurredAt ? timestampMs(occurredAt) : Date.now();
    const said = lines.flatMap(({ text, speaker }): Hint[] => {
      const { subject, displayName: personName = '' } = speaker ?? {};
      const isNamed = personName !== '' && !isNameless(personName);
      const isOther = subject === OTHER || (subject !== SELF && isNamed && personName !== ownName);
      const payloads = hintsIn(text, saidAt, !isOther, names);
      if (isOther && isNamed) payloads.push({ case: 'relation', value: { personName } });
      return payloads.map((payload) => ({ payload, quote: text }));
    });
    const voices = (speakerReviewOf(collections, uid, id)?.items ?? []).map(
      ({ speaker, sampleText, speakingMs, segmentCount }): Hint => {
        const heard = { momentId: id, speakerId: speaker!.speakerId, speakingMs, segmentCount };
        const occurrences = [{ ...heard, sampleText, occurredAt }];
        const speakerSubject = speaker!.subject === SELF ? SELF : OTHER;
        const value = { occurrences, speakerSubject };
        return { payload: { case: 'voiceprint', value }, quote: sampleText };
      },
    );
    return [...said, ...voices];
  }

  /** Writes down what a conversation hints at, or counts it where it was noted before. Gives what is new to the user. */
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
    if (this.#isSettled(uid, { externalId, occurredAt }, payload, dedupeKey)) return undefined;
    const earlier = this.#collection
      .with({ dedupeKey })
      .find((found) => found.uid === uid && !this.#settled.get(found.item.suggestionId))?.item;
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
    if (isDeepStrictEqual(quotes, before)) return undefined;
    if (earlier)
      return this.#put(uid, {
        ...earlier,
        // It may be planned for another time now.
        payload: heard.case === 'scheduleEvent' ? heard : earlier.payload,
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

  /** Whether the user has decided about it: once and for all, but about a promise only where it was made until then. */
  #isSettled(
    uid: number,
    { externalId, occurredAt }: { externalId: string; occurredAt?: Timestamp },
    { case: kind }: Payload,
    dedupeKey: string,
  ) {
    const kept = this.#collection
      .with({ dedupeKey })
      .filter(({ uid: owner, item }) => owner === uid && this.#settled.get(item.suggestionId))
      .map(({ item }) => ({ momentIds: item.evidence.map((each) => each.externalId) }));
    const settled = this.#settled
      .with('subject', digestOf(this.context.state, uid, dedupeKey))
      .map(([, each]) => each);
    const isPromise = kind === 'todo' || kind === 'scheduleEvent';
    const saidAt = occurredAt ? timestampMs(occurredAt) : 0;
    return [...kept, ...settled].some(
      ({ momentIds, deletedAt = Infinity }: Partial<Settled>) =>
        (!isPromise || !momentIds || momentIds.includes(externalId)) && saidAt <= deletedAt,
    );
  }

  /** A person is quoted once from each conversation. Nobody who edits them meanwhile is disturbed. */
  #quote(uid: number, person: ProfileRelation, said: MessageInitShape<typeof EvidenceRefSchema>) {
    if (person.evidence.some(({ externalId }) => externalId === said.externalId)) return;
    const evidence = [...person.evidence, create(EvidenceRefSchema, said)].slice(-mostMentions);
    relationsOf(this.context.state).put(uid, person.relationId, { ...person, evidence });
  }

  #put(uid: number, suggestion: Suggestion) {
    return this.#collection.put(uid, suggestion.suggestionId, suggestion).suggestionId;
  }
}
