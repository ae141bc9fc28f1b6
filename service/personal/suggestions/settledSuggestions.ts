import { type Timestamp, timestampMs } from '@bufbuild/protobuf/wkt';
import { SuggestionSkipReason } from '#schema/vorlane/profile/v1/suggestion_action_pb.ts';
import type { Suggestion } from '#schema/vorlane/profile/v1/suggestion_pb.ts';
import type { State } from '../../core/state.ts';
import { keyOf } from './conversationHints.ts';
import type { Payload } from './hints.ts';

export type Reason = SuggestionSkipReason.ALREADY_ACCEPTED | SuggestionSkipReason.DISMISSED;

/** What the user has decided about. Its words are gone, but it is not suggested again. */
interface Settled {
  uid: number;
  reason: Reason;
  /** A digest of what makes two hints the same. */
  subject: string;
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

/** Why a suggestion is no longer open. */
export const reasonOf = (state: State, suggestionId: string) =>
  settledIn(state).get(suggestionId)?.reason ?? SuggestionSkipReason.RESOURCE_MISSING;

/** Whether the user has decided about it: once and for all, but about a promise only where it was made until then. */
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
