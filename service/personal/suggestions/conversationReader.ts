import { singleFlight } from '#base/singleFlight.ts';
import type { Suggestion } from '#schema/vorlane/profile/v1/suggestion_pb.ts';
import { runIdOf } from '../../collections.ts';
import type { ServiceContext } from '../../controller.ts';
import { yieldRegularly, waitAWhile } from '../../core/patience.ts';
import { relationsOf } from '../../profile/relations.ts';
import { conversationHints, type Hint } from './conversationHints.ts';
import { personCalled } from './matchKnown.ts';
import { addQuote, removeWrongQuotes } from './personQuotes.ts';
import type { SuggestionBook } from './suggestionBook.ts';

/**
 * Records which version of a conversation was searched for suggestions. If its words or speakers change, the
 * conversation is searched again.
 */
interface ReadVersion {
  uid: number;
  revision?: string;
}

/** Searches conversations for suggestions, and for words by people whom the user knows. */
export class ConversationReader {
  readonly #readVersions;
  /** Number of the last database change that was processed for each user. */
  readonly #progress;

  constructor(
    private readonly context: ServiceContext,
    private readonly book: SuggestionBook,
  ) {
    const { state, processor } = context;
    this.#readVersions = state.table<ReadVersion>('moment_read_for_suggestions');
    this.#progress = state.table<{ uid: number; change: number }>('changes_read_for_suggestions');
    processor.whenDone.push((uid, id) => this.#readMoment(uid, id));
  }

  /**
   * Searches the user's new conversations for suggestions. If this takes too long, the client gets the remaining
   * suggestions as events.
   */
  readChanged = (uid: number) => waitAWhile(this.#readAllChanged(uid));

  readonly #readAllChanged = singleFlight(async (uid: number) => {
    const { state } = this.context;
    const nextTurn = yieldRegularly();
    let { change = 0 } = this.#progress.get(uid) ?? {};
    for (;;) {
      const changes = state.changesSince(change, 500);
      if (changes.length === 0) return;
      for (const { id, owner, isOutdated } of changes) {
        if (owner === uid && !isOutdated) this.#readIfChanged(uid, BigInt(id));
        await nextTurn();
        if (state.isClosed || state.isForgotten(uid)) return;
      }
      change = changes.at(-1)!.change;
      this.#progress.put(uid, { uid, change });
    }
  }, String);

  #readIfChanged(uid: number, id: bigint) {
    if (this.#readVersions.get(id)?.revision !== this.#revisionOf(uid, id))
      this.#readMoment(uid, id);
  }

  /** Returns a text that changes with the status, the words and the speakers of a conversation. */
  #revisionOf(uid: number, id: bigint) {
    const { moments, speakerMaps } = this.context.collections;
    const { transcriptRevision, status } = moments.find(uid, id)?.moment ?? {};
    return `${status} ${transcriptRevision} ${speakerMaps.find(uid, runIdOf(id))?.revision ?? ''}`;
  }

  /** Searches a conversation. The result replaces what was found in its earlier versions. */
  #readMoment(uid: number, id: bigint) {
    const { collections, state } = this.context;
    const { moment } = collections.moments.find(uid, id) ?? {};
    // The moment may have been deleted since the change.
    if (!moment) return;
    const hintGroups = conversationHints(this.context, uid, id);
    const revision = this.#revisionOf(uid, id);
    const { segments = [] } = collections.transcripts.find(uid, id) ?? {};
    const speaks = (speakerId?: string) =>
      segments.some(({ speaker }) => speaker?.speakerId === speakerId);
    // Keep the suggestion to store a voice as long as its speaker is in the transcript, even if the user has just named
    // the speaker.
    const isOutdated = ({ payload, dedupeKey }: Suggestion) =>
      !hintGroups.has(dedupeKey) &&
      !(payload.case === 'voiceprint' && speaks(payload.value.occurrences[0]?.speakerId));

    const changedIds: string[] = [];
    const deletedIds: string[] = [];
    state.transact(() => {
      if (this.#readVersions.get(id)) {
        const removed = this.book.removeConversation(uid, id, isOutdated);
        changedIds.push(...removed.changedIds);
        deletedIds.push(...removed.deletedIds);
        removeWrongQuotes(this.context, uid, moment, segments);
      }
      this.#readVersions.put(id, { uid, revision });
      for (const [dedupeKey, hints] of hintGroups) {
        const knownPerson = this.#personOf(uid, hints[0]!);
        if (knownPerson) {
          addQuote(state, uid, knownPerson, moment, hints[0]!.quote);
          continue;
        }
        const suggestionId = this.book.suggest(uid, moment, dedupeKey, hints);
        if (suggestionId) changedIds.push(suggestionId);
      }
    });
    if (changedIds.length + deletedIds.length > 0)
      this.book.log.add(uid, changedIds, deletedIds, id);
  }

  /** Returns the person whom the user already knows, if the hint is about one. */
  #personOf(uid: number, { payload, relationId }: Hint) {
    const { state } = this.context;
    if (relationId) return relationsOf(state).find(uid, relationId);
    return payload.case === 'relation'
      ? personCalled(state, uid, payload.value.personName!)
      : undefined;
  }
}
