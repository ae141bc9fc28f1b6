import { timestampNow } from '@bufbuild/protobuf/wkt';
import { EvidenceRefSource } from '#schema/common/v1/evidence_pb.ts';
import { SpeakerSubject } from '#schema/agent/summary/v1/speaker_pb.ts';
import { create } from '#schema/runtime.ts';
import {
  type Suggestion,
  SuggestionAction,
  SuggestionKind,
  SuggestionProducer,
  SuggestionResolutionReason,
  SuggestionSchema,
} from '#schema/vorlane/profile/v1/suggestion_pb.ts';
import { SuggestionSkipReason } from '#schema/vorlane/profile/v1/suggestion_action_pb.ts';
import type { Ground } from '../../ground/calls.ts';
import { nextEtag } from '../../ground/etags.ts';
import { Shelf } from '../../ground/shelf.ts';
import { relationsOf } from '../../profile/people.ts';
import { speakerReviewOf } from '../../speakerReviews.ts';
import { nameSpeakers } from '../../summary/nameSpeakers.ts';
import { hotwordsOf } from '../hotwords.ts';
import { hintsIn, type Payload } from './hints.ts';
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

type Settled = SuggestionSkipReason.ALREADY_ACCEPTED | SuggestionSkipReason.DISMISSED;

/** What the service suggests to its users, and what they have decided about it. */
export class SuggestionBook {
  readonly log;
  readonly #shelf;
  readonly #settled;
  readonly #read;

  constructor(private readonly ground: Ground) {
    const { state, processor } = ground;
    this.log = new SuggestionLog(state);
    this.#shelf = new Shelf(state, 'suggestion', SuggestionSchema);
    this.#settled = state.table<{ uid: number; reason: Settled }>('settled_suggestion');
    this.#read = state.table<{ uid: number }>('moment_read_for_suggestions');
    processor.whenDone.push((uid, id) => this.#readMoment(uid, id));
  }

  /** What is still to be decided, the newest first. */
  open(uid: number) {
    const { moments } = this.ground.shelves;
    return this.#shelf
      .of(uid)
      .filter((each) => !this.#settled.get(each.suggestionId))
      .filter(({ sourceMomentId }) => moments.find(uid, sourceMomentId))
      .reverse();
  }

  /** What the service still asks about. Whose voice it is, it asks no longer once the user has said who speaks. */
  asked(uid: number) {
    const { moments, speakerMaps } = this.ground.shelves;
    const isConfirmed = ({ momentId, speakerId }: { momentId: bigint; speakerId: string }) => {
      const runId = moments.find(uid, momentId)?.moment?.summaryRunId;
      const map = runId && speakerMaps.find(uid, runId);
      return Boolean(map && map.confirmedSpeakerIds.includes(speakerId));
    };
    return this.open(uid).filter(
      ({ payload }) =>
        payload.case !== 'voiceprint' || !payload.value.occurrences.every(isConfirmed),
    );
  }

  find(uid: number, id: string) {
    return this.open(uid).find(({ suggestionId }) => suggestionId === id);
  }

  /** Why a suggestion is no longer open. */
  reasonOf = (id: string) => this.#settled.get(id)?.reason ?? SuggestionSkipReason.RESOURCE_MISSING;

  /** Whether the user has meanwhile got by themselves what was suggested. */
  isKnown = (uid: number, { payload }: Suggestion) => this.#match(uid, payload) === 'known';

  settle(uid: number, ids: string[], reason: Settled) {
    const open = ids.filter((id) => this.find(uid, id));
    for (const id of open) this.#settled.put(id, { uid, reason });
    if (open.length > 0) this.log.tell(uid, [], open);
    return open;
  }

  /** Reads what was said before anybody read it for suggestions. */
  readAll(uid: number) {
    for (const { moment } of this.ground.shelves.moments.of(uid))
      if (!this.#read.get(moment!.id)) this.#readMoment(uid, moment!.id);
  }

  #readMoment(uid: number, id: bigint) {
    const hints = this.#hintsIn(uid, id);
    if (hints.length === 0) return;
    this.#read.put(id, { uid });
    const ids = hints.flatMap((hint) => this.#note(uid, id, hint) ?? []);
    if (ids.length > 0) this.log.tell(uid, ids, [], id);
  }

  #hintsIn(uid: number, id: bigint): Hint[] {
    const { shelves } = this.ground;
    const transcript = shelves.transcripts.find(uid, id);
    const map = transcript && shelves.speakerMaps.find(uid, transcript.runId);
    const lines = transcript && map ? nameSpeakers(transcript.segments, map) : [];
    const { SELF, OTHER } = SpeakerSubject;
    const names = map?.speakers.map(({ displayName }) => displayName);
    const said = lines.flatMap(({ text, speaker }): Hint[] => {
      const isKnown = speaker?.subject === OTHER && speaker.displayName;
      const payloads = hintsIn(text, speaker?.subject !== OTHER, names);
      if (isKnown) payloads.push({ case: 'relation', value: { personName: speaker.displayName } });
      return payloads.map((payload) => ({ payload, quote: text }));
    });
    const { occurredAt } = shelves.moments.get(uid, id).moment!;
    const voices = (speakerReviewOf(shelves, uid, id)?.items ?? []).map(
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

  /** Writes the hint down, or counts it where it says the same as an earlier one. Gives what is new to the user. */
  #note(uid: number, momentId: bigint, { payload, quote }: Hint): string | undefined {
    const kind = kinds[payload.case!];
    const dedupeKey = `${payload.case} ${subjectOf(payload).toLowerCase()}`;
    const now = timestampNow();
    const { occurredAt } = this.ground.shelves.moments.get(uid, momentId).moment!;
    const source = EvidenceRefSource.VORLANE_MOMENT;
    const evidence = { source, externalId: String(momentId), quote, occurredAt };
    const earlier = this.#shelf.of(uid).find((each) => each.dedupeKey === dedupeKey);
    if (earlier) {
      if (this.#settled.get(earlier.suggestionId)) return undefined;
      const isKnown = earlier.evidence.some((each) => each.quote === quote);
      if (isKnown) return undefined;
      const again = create(SuggestionSchema, { evidence: [evidence] }).evidence;
      return this.#put(uid, {
        ...earlier,
        evidence: [...earlier.evidence, ...again],
        mentionCount: earlier.mentionCount + 1,
        updatedAt: now,
        etag: nextEtag(earlier),
      });
    }
    const match = this.#match(uid, payload);
    if (match === 'known') return undefined;
    return this.#put(
      uid,
      create(SuggestionSchema, {
        suggestionId: `suggestion-${this.ground.state.nextId('suggestion')}`,
        kind,
        dedupeKey,
        payload,
        mentionCount: 1,
        producers: [SuggestionProducer.SUMMARY],
        evidence: [evidence],
        firstSuggestedAt: now,
        updatedAt: now,
        sourceMomentId: momentId,
        etag: '1',
        ...match,
      }),
    );
  }

  #put(uid: number, suggestion: Suggestion) {
    return this.#shelf.put(uid, suggestion.suggestionId, suggestion).suggestionId;
  }

  /** How the hint fits what the user has already. */
  #match(uid: number, { case: kind, value }: Payload) {
    const { state } = this.ground;
    const isSame = (one: string, other: string) => one.toLowerCase() === other.toLowerCase();
    if (
      kind === 'hotword' &&
      hotwordsOf(state)
        .of(uid)
        .some(({ phrase }) => isSame(phrase, value.phrase!))
    )
      return 'known';
    if (kind !== 'relation') return { action: SuggestionAction.CREATE };
    const called = value.personName!;
    const people = relationsOf(state).of(uid);
    if (
      people.some((each) => [each.personName, ...each.aliases].some((one) => isSame(one, called)))
    )
      return 'known';
    const target = people.find(
      ({ personName }) =>
        personName.startsWith(`${called} `) || called.startsWith(`${personName} `),
    );
    if (!target) return { action: SuggestionAction.CREATE };
    return {
      action: SuggestionAction.MERGE_INTO_RESOURCE,
      targetResourceId: target.relationId,
      resolutionReason: SuggestionResolutionReason.ALIAS,
    };
  }
}
