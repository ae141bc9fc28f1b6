import { randomBytes } from 'node:crypto';
import { SuggestionSchema } from '#schema/vorlane/profile/v1/suggestion_pb.ts';
import {
  type BroadcastRecording,
  broadcastRecordingOf,
  putRecording,
} from './conferences/broadcastRecording.ts';
import { lastHeardMs } from './conferences/endBroadcast.ts';
import type { Stretch } from './conferences/stretches.ts';
import { Collection } from './core/collection.ts';
import type { State } from './core/state.ts';
import { noteSettled, type Reason } from './personal/suggestions/settledSuggestions.ts';
import type { Store } from './store.ts';

/** Each broadcast had one stretch. */
function changeBroadcasts(store: Store) {
  type Older = Omit<BroadcastRecording, 'stretches'> & Stretch;
  const kept = store.state.table<BroadcastRecording | Older>('broadcast_recording');
  for (const [id, recording] of kept.entries()) {
    if ('stretches' in recording) continue;
    const { uid, runId, momentId, ...about } = recording;
    putRecording(store, BigInt(id), { ...about, stretches: [{ uid, runId, momentId }] });
  }
}

/** Rehearsals had a mark in place of a time, and guests got some of them after a while. */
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

/** The suggestions that users had decided about stayed, with all their words. */
function changeSuggestions(state: State) {
  const suggestions = new Collection(state, 'suggestion', SuggestionSchema);
  const settled = state.table<{ uid: number; reason: Reason }>('settled_suggestion');
  for (const [id, { uid, reason }] of settled.entries()) {
    const suggestion = suggestions.find(uid, id);
    if (!suggestion) continue;
    noteSettled(state, uid, suggestion, reason);
    suggestions.delete(uid, id);
  }
}

/** Refresh tokens were made without a key. */
function changeSessions(state: State) {
  const sessions = state.table<{ key?: string }>('sessions');
  for (const [id, session] of sessions.entries())
    if (!session.key) sessions.put(id, { ...session, key: randomBytes(32).toString('base64url') });
}

/** There was one key for everything. What it has signed for these is still in use. */
function changeKeys(state: State) {
  const secrets = state.table<string>('secrets');
  const first = secrets.get('signature');
  if (!first) return;
  for (const purpose of ['object address', 'invitation', 'recording device', 'referral', 'request'])
    if (!secrets.get(purpose)) secrets.put(purpose, first);
  secrets.delete('signature');
}

/** Each turn of the assistant was stored a second time, with all its words. */
function changeTurns(state: State) {
  const turns = state.table<{ uid: number; sessionId: string }>('chat_turn');
  for (const [id, { uid, sessionId }] of turns.entries()) turns.put(id, { uid, sessionId });
}

/** Summaries as they were before a correction, and events of telemetry, were stored for ever. */
function emptyUnusedTables(state: State) {
  for (const name of ['first_summary', 'behavior_event']) state.table(name).erase(() => true);
}

/** Changes what earlier versions kept in another way: once, at the first start with their folder. */
export function changeOlderItems(store: Store) {
  const { state } = store;
  state.withCopy(() => {
    changeBroadcasts(store);
    changeRehearsals(store);
    changeSuggestions(state);
    changeSessions(state);
    changeKeys(state);
    changeTurns(state);
    emptyUnusedTables(state);
  });
}
