import { SpeakerSubject } from '#schema/agent/summary/v1/speaker_pb.ts';
import type { TranscriptSegment } from '#schema/agent/summary/v1/transcript_pb.ts';
import { EvidenceRefSchema, EvidenceRefSource } from '#schema/common/v1/evidence_pb.ts';
import { create } from '#schema/runtime.ts';
import { singleFlight } from '#base/singleFlight.ts';
import type { MomentMessage } from '#schema/vorlane/moment/v1/moment_pb.ts';
import type { ProfileRelation } from '#schema/vorlane/profile/v1/relation_pb.ts';
import type { Suggestion } from '#schema/vorlane/profile/v1/suggestion_pb.ts';
import type { ServiceContext } from '../../controller.ts';
import { yieldRegularly, waitAWhile } from '../../core/patience.ts';
import { namesOf, relationsOf } from '../../profile/relations.ts';
import { nameSpeakers } from '../../summary/nameSpeakers.ts';
import { conversationHints, type Hint } from './conversationHints.ts';
import { isAmong, personCalled } from './matchKnown.ts';
import { mostMentions, type SuggestionBook } from './suggestionBook.ts';

/**
 * Records which version of a conversation was searched for suggestions. If its words or speakers change, the
 * conversation is searched again.
 */
interface Reading {
  uid: number;
  revision?: string;
}

/** Searches conversations for suggestions, and for words by people whom the user knows. */
export class ConversationReader {
  readonly #read;
  /** Number of the last database change that was processed for each user. */
  readonly #progress;

  constructor(
    private readonly context: ServiceContext,
    private readonly book: SuggestionBook,
  ) {
    const { state, processor } = context;
    this.#read = state.table<Reading>('moment_read_for_suggestions');
    this.#progress = state.table<{ uid: number; change: number }>('changes_read_for_suggestions');
    processor.whenDone.push((uid, id) => this.#readMoment(uid, id));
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
      const isReadAgain = this.#read.get(id) !== undefined;
      const { left, gone } = isReadAgain
        ? this.book.takeBack(uid, id, isOutdated)
        : { left: [], gone: [] };
      this.#read.put(id, { uid, revision });
      if (isReadAgain) this.#correctQuotes(uid, moment, segments);
      const suggestionIds = [...hints].flatMap(([key, same]) => {
        const person = this.#personOf(uid, same[0]!);
        if (!person) return this.book.note(uid, moment, key, same) ?? [];
        this.#quote(uid, person, moment, same[0]!.quote);
        return [];
      });
      return { changed: [...left, ...suggestionIds], gone };
    });
    if (changed.length + gone.length > 0) this.book.log.add(uid, changed, gone, id);
  }

  /** Returns the person whom the user already knows, if the hint is about one. */
  #personOf(uid: number, { payload, relationId }: Hint) {
    const { state } = this.context;
    if (relationId) return relationsOf(state).find(uid, relationId);
    return payload.case === 'relation'
      ? personCalled(state, uid, payload.value.personName!)
      : undefined;
  }

  /** Removes quotes from people who are neither the speaker nor named in the line. A speaker may have been renamed. */
  #correctQuotes(uid: number, { id, summaryRunId }: MomentMessage, segments: TranscriptSegment[]) {
    const { state, collections } = this.context;
    const people = relationsOf(state);
    const map = collections.speakerMaps.find(uid, summaryRunId);
    const lines = map ? nameSpeakers(segments, map) : segments;
    for (const person of people.of(uid)) {
      const names = namesOf(state, person);
      const isAbout = ({ text, speaker }: TranscriptSegment) => {
        const { relationId = '', displayName = '', subject } = speaker ?? {};
        const isSpeaker = people.find(uid, relationId)
          ? relationId === person.relationId
          : subject !== SpeakerSubject.SELF && isAmong(names, displayName);
        return isSpeaker || names.some((name) => text.includes(name));
      };
      const evidence = person.evidence.filter(({ externalId, quote }) => {
        const said = externalId === String(id) ? lines.filter(({ text }) => text === quote) : [];
        return said.length === 0 || said.some(isAbout);
      });
      if (evidence.length < person.evidence.length)
        people.put(uid, person.relationId, { ...person, evidence });
    }
  }

  /**
   * Adds a quote to a person, but only one from each conversation. The etag stays the same, so that users who are
   * editing the person get no conflict.
   */
  #quote(
    uid: number,
    person: ProfileRelation,
    { id, occurredAt }: MomentMessage,
    quote: string,
  ): void {
    const externalId = String(id);
    if (person.evidence.some((evidence) => evidence.externalId === externalId)) return;
    const source = EvidenceRefSource.VORLANE_MOMENT;
    const said = create(EvidenceRefSchema, { source, externalId, quote, occurredAt });
    const evidence = [...person.evidence, said].slice(-mostMentions);
    relationsOf(this.context.state).put(uid, person.relationId, { ...person, evidence });
  }
}
