/*
 * Keeps the users' threads with the assistant and serves the routes that list, read, rename,
 * archive and delete them or save them as notes. A thread is stored as one record, the session
 * fields together with the messages, so a change reads the record, builds a changed copy and puts
 * it back. A question first goes through openThread, which checks access and creates the thread if
 * needed. addMessage then only adds to a thread that is already stored. Deleting also clears up
 * proposals, uploaded files and artifacts, in an order that matters.
 */
import { randomUUID } from 'node:crypto';
import type { MessageInitShape } from '@bufbuild/protobuf';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { escapeMarkdown } from '#models/export/escapeMarkdown.ts';
import { EvidenceRefSource } from '#schema/common/v1/evidence_pb.ts';
import { create } from '#schema/runtime.ts';
import { SourceType } from '#schema/vorlane/moment/v1/asset_pb.ts';
import { MomentStatus, MomentType } from '#schema/vorlane/moment/v1/moment_pb.ts';
import type { ProfileChatArtifact } from '#schema/vorlane/profile/v1/chat_artifact_pb.ts';
import {
  GetProfileChatSessionMessagesRequestSchema,
  GetProfileChatSessionMessagesResponseSchema,
  ProfileChatMessageRole,
  ProfileChatMessageSchema,
  ProfileChatMessageStatus,
  type ProfileChatMessage,
} from '#schema/vorlane/profile/v1/chat_history_pb.ts';
import {
  CreateMomentFromChatSessionRequestSchema,
  CreateMomentFromChatSessionResponseSchema,
} from '#schema/vorlane/profile/v1/chat_moment_pb.ts';
import { ListProfileChatToolProposalsResponseSchema } from '#schema/vorlane/profile/v1/chat_proposal_pb.ts';
import type { ProfileChatReference } from '#schema/vorlane/profile/v1/chat_reference_pb.ts';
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
import type { Controller } from '../controller.ts';
import { Collection } from '../core/collection.ts';
import { PermanentlyNotFound } from '../core/httpError.ts';
import { read, reply } from '../core/messages.ts';
import { cursorPage, longPage } from '../core/pagination.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { State } from '../core/state.ts';
import { createMoment } from '../moments/createMoment.ts';
import { findProject, projectNotFound } from '../projects/access.ts';
import type { Store } from '../store.ts';
import { releaseFile } from '../upload/storedFile.ts';
import { deleteArtifact, findArtifact, textOfArtifact } from './artifacts.ts';
import { quoted } from './findAnswer.ts';
import { deleteProposals, proposalsOf } from './proposals.ts';
import { splitQuestion } from './splitQuestion.ts';

/** Threads with the assistant, including their messages. */
export const threadsOf = (state: State) =>
  new Collection(state, 'chat_session', GetProfileChatSessionMessagesResponseSchema);

/**
 * Whether the user may read the thread. Threads of a project are hidden from users who have left the project, and
 * appear again if they return.
 */
const isAccessible = (state: State, uid: number, { projectId }: { projectId?: string }) =>
  !projectId || findProject(state, uid, projectId) !== undefined;

/**
 * The title and project count only when a thread is created. For an existing thread, openThread
 * returns the stored session and ignores both.
 */
interface NewThread {
  sessionId?: string;
  title: string;
  projectId?: string;
}

/**
 * Tells the client that trying again is useless, since a deleted thread doesn't come back under
 * its old id.
 */
export const threadNotFound = () =>
  new PermanentlyNotFound('CHAT_SESSION_NOT_FOUND', 'There is no such thread');

/** Returns the thread with this id, or a new thread if no id is given. */
export function openThread(state: State, uid: number, newThread: NewThread) {
  // An id that is given must belong to a stored thread of this user. Creating a thread for an
  // unknown id instead would bring a deleted thread back as soon as the client sends another
  // question.
  const collection = threadsOf(state);
  const existing = newThread.sessionId
    ? collection.find(uid, newThread.sessionId)?.session
    : undefined;
  if (newThread.sessionId && !existing) throw threadNotFound();
  // For an existing thread, the project stored with it decides, and not the one in the request.
  // Otherwise a user who has left the project could still write in the thread by leaving out the
  // project or naming another.
  if (!isAccessible(state, uid, existing ?? newThread)) throw projectNotFound();
  if (existing) return existing;
  const now = timestampNow();
  // The new id comes after the spread, because newThread may carry an undefined or empty sessionId
  // that would replace it.
  const fields = { ...newThread, sessionId: randomUUID(), createdAt: now, updatedAt: now };
  const thread = create(GetProfileChatSessionMessagesResponseSchema, { session: fields });
  return collection.put(uid, fields.sessionId, thread).session!;
}

/** Adds a message to a thread, unless the thread was deleted or already contains the message. */
export function addMessage(
  state: State,
  uid: number,
  sessionId: string,
  said: MessageInitShape<typeof ProfileChatMessageSchema>,
) {
  const collection = threadsOf(state);
  const thread = collection.find(uid, sessionId);
  // An answer can end after its thread was deleted, and putting the record back would restore the
  // thread. A message without an id of its own never counts as a duplicate here and gets a random
  // id below.
  if (!thread || thread.messages.some(({ messageId }) => messageId === said.messageId)) return;
  const now = timestampNow();
  const message = create(ProfileChatMessageSchema, {
    messageId: randomUUID(),
    createdAt: now,
    ...said,
  });
  // If the user repeats a question that got no answer, the thread keeps the question only once.
  const last = thread.messages.at(-1);
  // Only the last message is compared. If the thread ends with the unanswered question Q, a second
  // Q replaces it and the count stays the same. If an answer stands between them, both questions
  // remain.
  const isAgain =
    message.role === ProfileChatMessageRole.USER &&
    last?.role === message.role &&
    last.content === message.content;
  const messages = [...thread.messages.slice(0, isAgain ? -1 : undefined), message];
  // A new question takes an archived thread out of the archive.
  const archived = said.role === ProfileChatMessageRole.USER ? false : thread.session!.archived;
  // The session carries its own message count, so it has to be renewed together with the messages.
  // The new updatedAt moves the thread to the front of the list, which is sorted by it.
  const session = { ...thread.session!, archived, messageCount: messages.length, updatedAt: now };
  collection.put(uid, sessionId, { ...thread, session, messages });
}

/** Keeps only the beginning of an answer that the user has stopped. */
export function shortenAnswer(
  state: State,
  uid: number,
  sessionId: string,
  id: string,
  length: number,
) {
  const thread = threadsOf(state).get(uid, sessionId);
  const status = ProfileChatMessageStatus.STOPPED;
  // The length counts UTF-16 units, as JavaScript strings do, and has to be measured in the same
  // way by the caller. If no message has the id, the messages stay as they were. The session isn't
  // touched, so stopping an answer doesn't move the thread in the list.
  const messages = thread.messages.map((message) =>
    message.messageId === id
      ? { ...message, content: message.content.slice(0, length), status }
      : message,
  );
  threadsOf(state).put(uid, sessionId, { ...thread, messages });
}

/** Deletes artifacts, except those that a thread still refers to. */
export function deleteDocuments(
  state: State,
  uid: number,
  documents: Pick<ProfileChatArtifact, 'artifactId'>[],
) {
  if (documents.length === 0) return;
  // Looks through all threads of the user, because an answer in one thread may name an artifact
  // that was made in another.
  const messages = threadsOf(state)
    .of(uid)
    .flatMap((thread) => thread.messages);
  for (const { artifactId: id } of documents) {
    // A thread can refer to an artifact in two ways: by listing it with a message, or by its id
    // somewhere in the text.
    const isNamed = messages.some(
      ({ content, artifacts }) =>
        content.includes(id) || artifacts.some(({ artifactId }) => artifactId === id),
    );
    if (!isNamed) deleteArtifact(state, uid, id);
  }
}

/** Deletes a thread with its messages, and the files and artifacts that only this thread used. */
function deleteThread(store: Store, uid: number, sessionId: string) {
  const { state } = store;
  // The messages have to be read before the thread is deleted, since they tell which files and
  // artifacts belong to it. A thread that doesn't exist simply has none.
  const { messages = [] } = threadsOf(state).find(uid, sessionId) ?? {};
  // The thread must be gone before deleteDocuments runs. Otherwise its own messages would still
  // refer to the artifacts, and none of them would be deleted.
  threadsOf(state).delete(uid, sessionId);
  deleteProposals(state, uid, sessionId);
  for (const { part } of messages.flatMap(({ inputContent }) => inputContent))
    if (part.case === 'inputFile' || part.case === 'inputImage')
      releaseFile(store, uid, part.value.assetId);
  deleteDocuments(
    state,
    uid,
    messages.flatMap(({ artifacts }) => artifacts),
  );
}

/** Deletes the threads of a project, for all its members. */
export function deleteThreadsOf(store: Store, { projectId }: Project) {
  // The search covers the threads of all users, and each match brings the id of its owner, under
  // which the thread has to be deleted.
  for (const { uid, item } of threadsOf(store.state).with({ session: { projectId } }))
    deleteThread(store, uid, item.session!.sessionId);
}

/** Removes quotes of deleted moments from the answers in all users' threads. */
export function forgetCited(state: State, momentIds: string[]) {
  const collection = threadsOf(state);
  const gone = new Set(momentIds);
  // Moments are told apart from other kinds of sources, because another source might have the same
  // external id.
  const isGone = ({ source, externalId }: ProfileChatReference) =>
    source === EvidenceRefSource.VORLANE_MOMENT && gone.has(externalId);
  for (const { uid, item } of collection.all()) {
    // Threads without such a quote are skipped, so that they aren't written again for nothing.
    if (!item.messages.some(({ references }) => references.some(isGone))) continue;
    // Only the text in quotation marks is replaced, so “The van is late.” [1] becomes “…” [1],
    // while the same words outside a quote stay. The reference itself is kept with empty content,
    // because removing it would shift the numbers of those after it. Both fields are computed from
    // the old message, whose references still hold the words to look for.
    const messages = item.messages.map((message) => ({
      ...message,
      content: message.references
        .filter(isGone)
        .reduce(
          (text, { content }) => text.replaceAll(quoted(content), quoted('…')),
          message.content,
        ),
      references: message.references.map((each) =>
        isGone(each) ? { ...each, content: '' } : each,
      ),
    }));
    collection.put(uid, item.session!.sessionId, { ...item, messages });
  }
}

/** Returns a message as it appears in a note. Questions are quoted without the names of their attachments. */
function noteOf({ role, content, inputContent }: ProfileChatMessage): string {
  // Answers go into the note as they are, while the user's words are escaped so that Markdown
  // shows them literally.
  if (role !== ProfileChatMessageRole.USER) return content;
  // Messages without input parts fall back to their plain content. For the words "a" and "b" on
  // two lines, the result is "> a", two blanks, a line break and "> b". A question that consists
  // only of attachments gives an empty string, which the caller filters out.
  const words = inputContent.length > 0 ? splitQuestion({ content: inputContent }).words : content;
  // In Markdown, two blanks at the end of a line keep the line break.
  return words && `> ${escapeMarkdown(words).replaceAll('\n', '  \n> ')}`;
}

export const threads: Controller = (context) => {
  const { state } = context;
  const collection = threadsOf(state);

  async function list(call: ApiRequest) {
    const request = read(ListProfileChatSessionsRequestSchema, call);
    const isWanted = (session: ProfileChatSession) =>
      (!request.projectId || session.projectId === request.projectId) &&
      (request.includeArchived || !session.archived) &&
      isAccessible(state, call.uid, session);
    // Returns undefined both for a thread that has disappeared and for one that the request
    // doesn't want. The paging is asynchronous, so a thread may be deleted between collecting the
    // ids and looking them up.
    const look = (id: string) => {
      const session = collection.find(call.uid, id)?.session;
      return session && isWanted(session) ? session : undefined;
    };
    const ids = collection.latest(call.uid, 'session.updatedAt');
    const { page, pageInfo } = await longPage(ids, look, request.page);
    return reply(ListProfileChatSessionsResponseSchema, { sessions: page, pageInfo });
  }

  /** Returns the requested thread. Throws if the thread belongs to a project that the user can no longer read. */
  function readThread({ uid, params }: ApiRequest) {
    const thread = collection.get(uid, params.id!);
    if (!isAccessible(state, uid, thread.session!)) throw projectNotFound();
    return thread;
  }

  // The newest artifacts are looked up only for the messages of the page, not for the whole
  // thread.
  function messages(call: ApiRequest) {
    const request = read(GetProfileChatSessionMessagesRequestSchema, call);
    const thread = readThread(call);
    const { page, pageInfo } = cursorPage(thread.messages, request.page, 200);
    return reply(GetProfileChatSessionMessagesResponseSchema, {
      session: thread.session,
      messages: page.map((message) => withNewestArtifacts(call.uid, message)),
      pageInfo,
    });
  }

  /**
   * Returns a message with the newest versions of its artifacts. The user may have edited them since the message was
   * written.
   */
  const withNewestArtifacts = (uid: number, message: ProfileChatMessage) => ({
    ...message,
    artifacts: message.artifacts.map(
      (artifact) => findArtifact(state, uid, artifact.artifactId) ?? artifact,
    ),
  });

  // Leaves updatedAt alone, so that renaming or archiving a thread doesn't move it in the list.
  // Fields that aren't among the changes keep their stored values.
  function change({ uid, params }: ApiRequest, changes: Partial<ProfileChatSession>) {
    const thread = collection.get(uid, params.id!);
    const session = { ...thread.session!, ...changes };
    collection.put(uid, session.sessionId, { ...thread, session });
    return { session };
  }

  function rename(call: ApiRequest) {
    const { title } = read(RenameProfileChatSessionRequestSchema, call);
    const changed = change(call, { title, titleCustomized: true });
    return reply(RenameProfileChatSessionResponseSchema, changed);
  }

  function archive(call: ApiRequest) {
    // One route serves both directions: the value in the request decides whether the thread goes
    // into the archive or comes out of it.
    const { archived } = read(SetProfileChatSessionArchivedRequestSchema, call);
    return reply(SetProfileChatSessionArchivedResponseSchema, change(call, { archived }));
  }

  function remove({ uid, params }: ApiRequest) {
    deleteThread(context, uid, params.id!);
    return reply(DeleteProfileChatSessionResponseSchema);
  }

  /** Saves a thread as a note, including the text of its artifacts. */
  function keep(call: ApiRequest) {
    const { title } = read(CreateMomentFromChatSessionRequestSchema, call);
    const { session, messages: said } = readThread(call);
    // Each message is followed by its artifacts, whose text is read now and therefore includes
    // later edits. Empty questions and artifacts without text are dropped, as they would leave
    // surplus blank lines.
    const text = said
      .flatMap((message) => [
        noteOf(message),
        ...message.artifacts.map(({ artifactId }) => textOfArtifact(state, call.uid, artifactId)),
      ])
      .filter(Boolean)
      .join('\n\n');
    // An empty title in the request counts as none, and the note then takes the title of the
    // thread.
    const fields = {
      title: title || session!.title,
      type: MomentType.NOTE,
      status: MomentStatus.DONE,
    };
    const moment = createMoment(context, call.uid, fields, [{ type: SourceType.TEXT, text }]);
    // The number of messages serves as the revision, so a note made from a question and its answer
    // reports 2. Messages added later don't change the note.
    return reply(CreateMomentFromChatSessionResponseSchema, {
      moment,
      sessionRevision: BigInt(said.length),
      snapshotAt: moment.createdAt,
    });
  }

  function proposals(call: ApiRequest) {
    // Reading the thread first applies the access check for projects, which the lookup of
    // proposals doesn't get otherwise.
    const { session } = readThread(call);
    const found = proposalsOf(state, call.uid, session!.sessionId);
    return reply(ListProfileChatToolProposalsResponseSchema, { proposals: found });
  }

  // The {id} in a path arrives as params.id. The handlers rely on it without a check, so a path
  // without {id} must not lead to readThread, change or remove.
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
