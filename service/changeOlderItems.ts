import { randomBytes } from 'node:crypto';
import { SuggestionSchema } from '#schema/vorlane/profile/v1/suggestion_pb.ts';
import {
  type BroadcastRecording,
  broadcastRecordingOf,
  putRecording,
  type Stretch,
} from './conferences/broadcastRecording.ts';
import { lastHeardMs } from './conferences/endBroadcast.ts';
import { Collection } from './core/collection.ts';
import type { State } from './core/state.ts';
import { type DecisionReason, recordDecision } from './personal/suggestions/decisions.ts';
import type { Store } from './store.ts';

/**
 * Moves the recording of each broadcast into the list `stretches`. Earlier versions stored only one recording, directly
 * in the broadcast's record.
 */
function changeBroadcasts(store: Store) {
  type Older = Omit<BroadcastRecording, 'stretches'> & Stretch;
  const kept = store.state.table<BroadcastRecording | Older>('broadcast_recording');
  for (const [id, recording] of kept.entries()) {
    if ('stretches' in recording) continue;
    const { uid, runId, momentId, ...about } = recording;
    putRecording(store, BigInt(id), { ...about, stretches: [{ uid, runId, momentId }] });
  }
}

/**
 * Replaces the flag `isRehearsal` by `rehearsedUntil`, the time at which somebody last spoke in the rehearsal, or at
 * which the rehearsal began if nobody spoke.
 */
function changeRehearsals(store: Store) {
  type Older = BroadcastRecording & { isRehearsal?: boolean };
  for (const { item: broadcast } of store.collections.broadcasts.all()) {
    const kept: Older | undefined = broadcastRecordingOf(store, broadcast);
    if (!kept?.isRehearsal) continue;
    const { isRehearsal: _, ...recording } = kept;
    const rehearsedUntil = lastHeardMs(store, broadcast);
    putRecording(store, broadcast.broadcastId, { ...recording, rehearsedUntil });
  }
}

/** Deletes suggestions that users have already accepted or dismissed. Only a short note of each decision is kept. */
function changeSuggestions(state: State) {
  const suggestions = new Collection(state, 'suggestion', SuggestionSchema);
  const settled = state.table<{ uid: number; reason: DecisionReason }>('settled_suggestion');
  for (const [id, { uid, reason }] of settled.entries()) {
    const suggestion = suggestions.find(uid, id);
    if (!suggestion) continue;
    recordDecision(state, uid, suggestion, reason);
    suggestions.delete(uid, id);
  }
}

/** Adds a secret key to each session that has none. The refresh tokens of the session are calculated with this key. */
function changeSessions(state: State) {
  const sessions = state.table<{ key?: string }>('sessions');
  for (const [id, session] of sessions.entries())
    if (!session.key) sessions.put(id, { ...session, key: randomBytes(32).toString('base64url') });
}

/**
 * Replaces the single signing key by one key for each purpose. The purposes listed here keep the old key, so that
 * existing signatures stay valid.
 */
function changeKeys(state: State) {
  const secrets = state.table<string>('secrets');
  const first = secrets.get('signature');
  if (!first) return;
  for (const purpose of ['object address', 'invitation', 'recording device', 'referral', 'request'])
    if (!secrets.get(purpose)) secrets.put(purpose, first);
  secrets.delete('signature');
}

/** Removes the stored events of the assistant's turns, because the threads contain the same text. */
function changeTurns(state: State) {
  const turns = state.table<{ uid: number; sessionId: string }>('chat_turn');
  for (const [id, { uid, sessionId }] of turns.entries()) turns.put(id, { uid, sessionId });
}

/** Empties two tables that are no longer used. */
function emptyUnusedTables(state: State) {
  for (const name of ['first_summary', 'behavior_event']) state.table(name).deleteWhere(() => true);
}

/** Converts the data of earlier versions to the current form. Runs once, at the first start with their data folder. */
export function changeOlderItems(store: Store) {
  const { state } = store;
  state.transact(() => {
    changeBroadcasts(store);
    changeRehearsals(store);
    changeSuggestions(state);
    changeSessions(state);
    changeKeys(state);
    changeTurns(state);
    emptyUnusedTables(state);
  });
}
