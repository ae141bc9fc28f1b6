import type { ProfileChatSession as ProfileChatSessionMessage } from '#schema/vorlane/profile/v1/chat_session_pb.ts';
import { requirePart, timestampToIso } from '#transport/calls/replyChecks.ts';

/** A thread with the assistant, as the service stores it. */
export interface ProfileChatSession {
  session_id: string;
  title: string;
  message_count: number;
  created_at?: string;
  updated_at?: string;
  /** Undefined for a personal thread. */
  project_id?: string;
  archived: boolean;
  /** Set when the user has chosen the title. */
  title_customized: boolean;
}

export const mapChatSession = (session: ProfileChatSessionMessage): ProfileChatSession => ({
  session_id: requirePart(session.sessionId, 'session_id'),
  title: session.title,
  message_count: session.messageCount,
  created_at: timestampToIso(session.createdAt),
  updated_at: timestampToIso(session.updatedAt),
  project_id: session.projectId || undefined,
  archived: session.archived,
  title_customized: session.titleCustomized,
});
