import { randomUUID } from 'node:crypto';
import type { MessageInitShape } from '@bufbuild/protobuf';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import { SourceType } from '#schema/vorlane/moment/v1/asset_pb.ts';
import { MomentStatus, MomentType } from '#schema/vorlane/moment/v1/moment_pb.ts';
import {
  GetProfileChatSessionMessagesRequestSchema,
  GetProfileChatSessionMessagesResponseSchema,
  ProfileChatMessageRole,
  ProfileChatMessageSchema,
  type ProfileChatMessage,
} from '#schema/vorlane/profile/v1/chat_history_pb.ts';
import {
  CreateMomentFromChatSessionRequestSchema,
  CreateMomentFromChatSessionResponseSchema,
} from '#schema/vorlane/profile/v1/chat_moment_pb.ts';
import { ListProfileChatToolProposalsResponseSchema } from '#schema/vorlane/profile/v1/chat_proposal_pb.ts';
import {
  DeleteProfileChatSessionResponseSchema,
  ListProfileChatSessionsRequestSchema,
  ListProfileChatSessionsResponseSchema,
  RenameProfileChatSessionRequestSchema,
  RenameProfileChatSessionResponseSchema,
  SetProfileChatSessionArchivedRequestSchema,
  SetProfileChatSessionArchivedResponseSchema,
  type ProfileChatSession,
} from '#schema/vorlane/profile/v1/chat_session_pb.ts';
import type { Project } from '#schema/vorlane/project/v1/project_pb.ts';
import type { Asked, Family } from '../ground/calls.ts';
import { read, reply } from '../ground/messages.ts';
import { cursorPage, longPage } from '../ground/pages.ts';
import { Gone } from '../ground/refusal.ts';
import { Shelf } from '../ground/shelf.ts';
import type { State } from '../ground/state.ts';
import { findArtifact } from './artifacts.ts';
import { proposalsOf } from './proposals.ts';
import { findProject, notFound } from '../projects/access.ts';
import { createMoment } from '../moments/createMoment.ts';

/** Each thread with the assistant and all its messages. */
export const threadsOf = (state: State) =>
  new Shelf(state, 'chat_session', GetProfileChatSessionMessagesResponseSchema);

/** Those of a project that the user has left come back with it. */
const isAtHand = (state: State, uid: number, { projectId }: { projectId?: string }) =>
  !projectId || findProject(state, uid, projectId) !== undefined;

interface NewThread {
  sessionId?: string;
  title: string;
  projectId?: string;
}

/** The thread with this id; without one, a new thread. */
export function openThread(state: State, uid: number, wanted: NewThread) {
  const shelf = threadsOf(state);
  const known = wanted.sessionId ? shelf.find(uid, wanted.sessionId)?.session : undefined;
  if (wanted.sessionId && !known) {
    throw new Gone('CHAT_SESSION_NOT_FOUND', 'There is no such thread');
  }
  if (!isAtHand(state, uid, known ?? wanted)) throw notFound();
  if (known) return known;
  const now = timestampNow();
  const about = { ...wanted, sessionId: randomUUID(), createdAt: now, updatedAt: now };
  const thread = create(GetProfileChatSessionMessagesResponseSchema, { session: about });
  return shelf.put(uid, about.sessionId, thread).session!;
}

/** Adds what was said, unless the thread is deleted. A message that is there already stays. */
export function say(
  state: State,
  uid: number,
  sessionId: string,
  said: MessageInitShape<typeof ProfileChatMessageSchema>,
) {
  const shelf = threadsOf(state);
  const thread = shelf.find(uid, sessionId);
  if (!thread || thread.messages.some(({ messageId }) => messageId === said.messageId)) return;
  const now = timestampNow();
  const message = create(ProfileChatMessageSchema, {
    messageId: randomUUID(),
    createdAt: now,
    ...said,
  });
  const messages = [...thread.messages, message];
  // Whoever writes in a thread that was put away has taken it up again.
  const archived = said.role === ProfileChatMessageRole.USER ? false : thread.session!.archived;
  const session = { ...thread.session!, archived, messageCount: messages.length, updatedAt: now };
  shelf.put(uid, sessionId, { ...thread, session, messages });
}

function deleteThread(state: State, uid: number, sessionId: string) {
  threadsOf(state).delete(uid, sessionId);
  proposalsOf(state).delete(uid, sessionId);
}

/** A project takes the threads of all its members with it. */
export function deleteThreadsOf(state: State, { projectId }: Project) {
  for (const { uid, item } of threadsOf(state).with({ session: { projectId } }))
    deleteThread(state, uid, item.session!.sessionId);
}

export const threads: Family = (ground) => {
  const { state } = ground;
  const shelf = threadsOf(state);

  async function list(asked: Asked) {
    const wanted = read(ListProfileChatSessionsRequestSchema, asked);
    const isWanted = (session: ProfileChatSession) =>
      (!wanted.projectId || session.projectId === wanted.projectId) &&
      (wanted.includeArchived || !session.archived) &&
      isAtHand(state, asked.uid, session);
    const look = (id: string) => {
      const session = shelf.find(asked.uid, id)?.session;
      return session && isWanted(session) ? session : undefined;
    };
    const ids = shelf.latest(asked.uid, 'session.updatedAt');
    const { page, pageInfo } = await longPage(ids, look, wanted.page);
    return reply(ListProfileChatSessionsResponseSchema, { sessions: page, pageInfo });
  }

  function messages(asked: Asked) {
    const wanted = read(GetProfileChatSessionMessagesRequestSchema, asked);
    const thread = shelf.get(asked.uid, asked.params.id!);
    const { page, pageInfo } = cursorPage(thread.messages, wanted.page, 200);
    return reply(GetProfileChatSessionMessagesResponseSchema, {
      session: thread.session,
      messages: page.map((message) => withNewestArtifacts(asked.uid, message)),
      pageInfo,
    });
  }

  /** A document may have been edited since it was written. */
  const withNewestArtifacts = (uid: number, message: ProfileChatMessage) => ({
    ...message,
    artifacts: message.artifacts.map(
      (artifact) => findArtifact(state, uid, artifact.artifactId) ?? artifact,
    ),
  });

  function change({ uid, params }: Asked, changes: Partial<ProfileChatSession>) {
    const thread = shelf.get(uid, params.id!);
    const session = { ...thread.session!, ...changes };
    shelf.put(uid, session.sessionId, { ...thread, session });
    return { session };
  }

  function rename(asked: Asked) {
    const { title } = read(RenameProfileChatSessionRequestSchema, asked);
    const changed = change(asked, { title, titleCustomized: true });
    return reply(RenameProfileChatSessionResponseSchema, changed);
  }

  function archive(asked: Asked) {
    const { archived } = read(SetProfileChatSessionArchivedRequestSchema, asked);
    return reply(SetProfileChatSessionArchivedResponseSchema, change(asked, { archived }));
  }

  function remove({ uid, params }: Asked) {
    deleteThread(state, uid, params.id!);
    return reply(DeleteProfileChatSessionResponseSchema);
  }

  /** Writes down the thread as a note. */
  function keep(asked: Asked) {
    const { title } = read(CreateMomentFromChatSessionRequestSchema, asked);
    const { session, messages: said } = shelf.get(asked.uid, asked.params.id!);
    const text = said
      .map(({ role, content }) => (role === ProfileChatMessageRole.USER ? `> ${content}` : content))
      .join('\n\n');
    const about = {
      title: title || session!.title,
      type: MomentType.NOTE,
      status: MomentStatus.DONE,
    };
    const moment = createMoment(ground, asked.uid, about, [{ type: SourceType.TEXT, text }]);
    return reply(CreateMomentFromChatSessionResponseSchema, {
      moment,
      sessionRevision: BigInt(said.length),
      snapshotAt: moment.createdAt,
    });
  }

  function proposals({ uid, params }: Asked) {
    shelf.get(uid, params.id!);
    const found = proposalsOf(state).find(uid, params.id!);
    return reply(ListProfileChatToolProposalsResponseSchema, found);
  }

  return {
    calls: [
      ['GET', '/profile/chat/sessions', 'user', list],
      ['DELETE', '/profile/chat/sessions/{id}', 'user', remove],
      ['GET', '/profile/chat/sessions/{id}/messages', 'user', messages],
      ['GET', '/profile/chat/sessions/{id}/proposals', 'user', proposals],
      ['POST', '/profile/chat/sessions/{id}:rename', 'user', rename],
      ['POST', '/profile/chat/sessions/{id}:set-archived', 'user', archive],
      ['POST', '/profile/chat/sessions/{id}:create-moment', 'user', keep],
    ],
  };
};
