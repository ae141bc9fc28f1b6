import { parseMoment } from '#models/moments/moment.ts';
import { GetProfileChatSessionMessagesResponseSchema } from '#schema/vorlane/profile/v1/chat_history_pb.ts';
import {
  CreateMomentFromChatSessionRequestSchema,
  CreateMomentFromChatSessionResponseSchema,
} from '#schema/vorlane/profile/v1/chat_moment_pb.ts';
import {
  ListProfileChatSessionsResponseSchema,
  type ProfileChatSession,
  RenameProfileChatSessionRequestSchema,
  RenameProfileChatSessionResponseSchema,
  SetProfileChatSessionArchivedResponseSchema,
} from '#schema/vorlane/profile/v1/chat_session_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import { toCursorPage } from '#transport/calls/pages.ts';
import {
  invalidReply,
  requirePart,
  timestampToIso,
  toSafeInteger,
} from '#transport/calls/replyChecks.ts';
import { mapChatSessionMessages } from './message.ts';
import { mapChatSession } from './session.ts';

function readChanged({ session }: { session?: ProfileChatSession }) {
  if (!session) throw invalidReply('updated profile chat session missing');
  return mapChatSession(session);
}

/** Lists the threads of a project, or all threads of the user. */
export const listChatSessions = (pageToken?: string, projectId?: string, includeArchived = false) =>
  apiCall('GET', '/profile/chat/sessions', {
    query: {
      'page.page_token': pageToken,
      project_id: projectId,
      include_archived: includeArchived || undefined,
    },
    reply: ListProfileChatSessionsResponseSchema,
    read: ({ sessions, pageInfo }) => toCursorPage(sessions.map(mapChatSession), pageInfo),
  });

export const getChatSessionMessages = (sessionId: string, pageToken?: string, limit?: number) =>
  apiCall('GET', path`/profile/chat/sessions/${sessionId}/messages`, {
    query: { 'page.page_token': pageToken, 'page.limit': limit },
    reply: GetProfileChatSessionMessagesResponseSchema,
    read: mapChatSessionMessages,
  });

export const deleteChatSession = (sessionId: string) =>
  apiCall('DELETE', path`/profile/chat/sessions/${sessionId}`);

export const renameChatSession = (sessionId: string, title: string) =>
  apiCall('POST', path`/profile/chat/sessions/${sessionId}:rename`, {
    body: messageBody(RenameProfileChatSessionRequestSchema, { title }),
    reply: RenameProfileChatSessionResponseSchema,
    read: readChanged,
  });

export const setChatSessionArchived = (sessionId: string, archived: boolean) =>
  apiCall('POST', path`/profile/chat/sessions/${sessionId}:set-archived`, {
    body: { archived },
    reply: SetProfileChatSessionArchivedResponseSchema,
    read: readChanged,
  });

/** Saves the messages of a thread as a moment. */
export const createMomentFromChatSession = (
  sessionId: string,
  { title, idempotency_key }: { title?: string; idempotency_key: string },
) =>
  apiCall('POST', path`/profile/chat/sessions/${sessionId}:create-moment`, {
    body: messageBody(CreateMomentFromChatSessionRequestSchema, {
      sessionId,
      title,
      idempotency: { key: idempotency_key },
    }),
    reply: CreateMomentFromChatSessionResponseSchema,
    read: ({ moment, sessionRevision, snapshotAt }) => ({
      moment: parseMoment(requirePart(moment, 'moment')),
      session_revision: toSafeInteger(sessionRevision, 'session_revision'),
      snapshot_at: timestampToIso(snapshotAt),
    }),
  });
