/*
 * Deletes a conference session and what depends on it, working from the broadcasts down to the
 * session's own record.
 */
import type { ConferenceSession } from '#schema/vorlane/conference/v1/session_pb.ts';
import type { Store } from '../store.ts';
import { broadcastsOf } from './broadcasts.ts';
import { forgetConversations } from './conversations.ts';
import { forgetBroadcast } from './forgetBroadcast.ts';
import { sampleTalkSessions } from './sampleBroadcast.ts';

/** Deletes a session with its broadcasts, videos and chats, including those of other users. */
export function removeConferenceSession(store: Store, owner: number, session: ConferenceSession) {
  for (const broadcast of broadcastsOf(store, owner, session.sessionId))
    forgetBroadcast(store, owner, broadcast);
  forgetConversations(store, session);
  sampleTalkSessions(store).delete(session.sessionId);
  // The record goes last: if an earlier step throws, the session is still there and the deletion
  // can be repeated.
  store.collections.sessions.delete(owner, session.sessionId);
}
