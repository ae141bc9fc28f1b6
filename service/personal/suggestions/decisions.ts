import { type Timestamp, timestampMs } from '@bufbuild/protobuf/wkt';
import { SuggestionSkipReason } from '#schema/vorlane/profile/v1/suggestion_action_pb.ts';
import type { Suggestion } from '#schema/vorlane/profile/v1/suggestion_pb.ts';
import type { State } from '../../core/state.ts';
import { dedupeKeyOf } from './dedupeKey.ts';
import type { Payload } from './hints.ts';

export type DecisionReason = SuggestionSkipReason.ALREADY_ACCEPTED | SuggestionSkipReason.DISMISSED;

/**
 * Records that the user has accepted or dismissed a suggestion, so that the same is not suggested again. The
 * suggestion's text is not kept.
 */
interface Decision {
  uid: number;
  reason: DecisionReason;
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

const decisionsIn = (state: State) => state.table<Decision>('settled_suggestion');

const digestOf = (state: State, uid: number, dedupeKey: string) =>
  state.sign('suggestion', `${uid} ${dedupeKey}`);

/** Prevents a person whom the user has deleted from being suggested again because of an earlier conversation. */
export function rejectPerson(state: State, uid: number, names: string[]): void {
  for (const personName of names) {
    const subject = digestOf(state, uid, dedupeKeyOf({ case: 'relation', value: { personName } }));
    const reason = SuggestionSkipReason.DISMISSED;
    decisionsIn(state).put(`person ${subject}`, { uid, reason, subject, deletedAt: Date.now() });
  }
}

/** Records that the user has accepted or dismissed a suggestion. */
export function recordDecision(
  state: State,
  uid: number,
  { suggestionId, dedupeKey, evidence }: Suggestion,
  reason: DecisionReason,
) {
  const subject = digestOf(state, uid, dedupeKey);
  const momentIds = [...new Set(evidence.map(({ externalId }) => externalId))];
  decisionsIn(state).put(suggestionId, { uid, reason, subject, momentIds });
}

/** Returns why a suggestion is no longer open. */
export const decisionReasonOf = (state: State, suggestionId: string) =>
  decisionsIn(state).get(suggestionId)?.reason ?? SuggestionSkipReason.RESOURCE_MISSING;

/**
 * Whether the user has already accepted or dismissed this suggestion. To-dos and appointments can be suggested again
 * after a later conversation.
 */
export function isDecided(
  state: State,
  uid: number,
  { externalId, occurredAt }: { externalId: string; occurredAt?: Timestamp },
  { case: kind }: Payload,
  dedupeKey: string,
) {
  const isPromise = kind === 'todo' || kind === 'scheduleEvent';
  const saidAt = occurredAt ? timestampMs(occurredAt) : 0;
  return decisionsIn(state)
    .with('subject', digestOf(state, uid, dedupeKey))
    .some(
      ([, { momentIds, deletedAt = Infinity }]) =>
        (!isPromise || !momentIds || momentIds.includes(externalId)) && saidAt <= deletedAt,
    );
}
