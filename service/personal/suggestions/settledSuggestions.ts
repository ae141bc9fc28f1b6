import { type Timestamp, timestampMs } from '@bufbuild/protobuf/wkt';
import { SuggestionSkipReason } from '#schema/vorlane/profile/v1/suggestion_action_pb.ts';
import type { Suggestion } from '#schema/vorlane/profile/v1/suggestion_pb.ts';
import type { State } from '../../core/state.ts';
import { keyOf } from './conversationHints.ts';
import type { Payload } from './hints.ts';

export type Reason = SuggestionSkipReason.ALREADY_ACCEPTED | SuggestionSkipReason.DISMISSED;

/**
 * Records that the user has accepted or dismissed a suggestion, so that the same is not suggested again. The
 * suggestion's text is not kept.
 */
interface Settled {
  uid: number;
  reason: Reason;
  /** Hash of the suggestion's kind and subject. */
  subject: string;
  /**
   * Ids of the conversations on which the suggestion was based. A promise in a later conversation can be suggested
   * again.
   */
  momentIds?: string[];
  /** Time at which the user deleted a person. A later conversation may lead to a new suggestion of this person. */
  deletedAt?: number;
}

const settledIn = (state: State) => state.table<Settled>('settled_suggestion');

const digestOf = (state: State, uid: number, dedupeKey: string) =>
  state.sign('suggestion', `${uid} ${dedupeKey}`);

/** Prevents a person whom the user has deleted from being suggested again because of an earlier conversation. */
export function settlePerson(state: State, uid: number, names: string[]): void {
  for (const personName of names) {
    const subject = digestOf(state, uid, keyOf({ case: 'relation', value: { personName } }));
    const reason = SuggestionSkipReason.DISMISSED;
    settledIn(state).put(`person ${subject}`, { uid, reason, subject, deletedAt: Date.now() });
  }
}

export function noteSettled(
  state: State,
  uid: number,
  { suggestionId, dedupeKey, evidence }: Suggestion,
  reason: Reason,
) {
  const subject = digestOf(state, uid, dedupeKey);
  const momentIds = [...new Set(evidence.map(({ externalId }) => externalId))];
  settledIn(state).put(suggestionId, { uid, reason, subject, momentIds });
}

/** Returns why a suggestion is no longer open. */
export const reasonOf = (state: State, suggestionId: string) =>
  settledIn(state).get(suggestionId)?.reason ?? SuggestionSkipReason.RESOURCE_MISSING;

/**
 * Whether the user has already accepted or dismissed this suggestion. To-dos and appointments can be suggested again
 * after a later conversation.
 */
export function isSettled(
  state: State,
  uid: number,
  { externalId, occurredAt }: { externalId: string; occurredAt?: Timestamp },
  { case: kind }: Payload,
  dedupeKey: string,
) {
  const isPromise = kind === 'todo' || kind === 'scheduleEvent';
  const saidAt = occurredAt ? timestampMs(occurredAt) : 0;
  return settledIn(state)
    .with('subject', digestOf(state, uid, dedupeKey))
    .some(
      ([, { momentIds, deletedAt = Infinity }]) =>
        (!isPromise || !momentIds || momentIds.includes(externalId)) && saidAt <= deletedAt,
    );
}
