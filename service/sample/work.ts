/*
 * Adds a user's projects and a set of assistant threads. The answers aren't written down here:
 * each question is put to the same `findAnswer` function, limited to the user's own conversations.
 * The conversations therefore have to be stored first, and changing them can change the answers
 * and references.
 */
import { create } from '#schema/runtime.ts';
import {
  GetProfileChatSessionMessagesResponseSchema,
  ProfileChatMessageRole,
  ProfileChatMessageStatus,
} from '#schema/vorlane/profile/v1/chat_history_pb.ts';
import { ProjectRole, ProjectSchema } from '#schema/vorlane/project/v1/project_pb.ts';
import { findAnswer, ownConversations } from '../assistant/findAnswer.ts';
import { threadsOf } from '../assistant/threads.ts';
import { inDays } from '../core/days.ts';
import { projectsOf } from '../projects/access.ts';
import type { Store } from '../store.ts';

/**
 * The ids are fixed, so other sample code can name a project: the sample files are added to
 * `sample-tool-library`.
 */
const projects = [
  {
    projectId: 'sample-tool-library',
    name: 'Tool library',
    description: 'Reservations, lenders and the people who borrow.',
  },
  {
    projectId: 'sample-mill-lane',
    name: 'Mill Lane workshop',
    description: 'Everything about the move.',
  },
];

/**
 * `project` is a position in `projects`, so reordering that list moves threads to another project.
 * Threads without it belong to none.
 */
const threads = [
  { title: 'Why people abandon reservations', project: 0, question: 'Why was the calendar slow?' },
  { title: 'Ideas for lenders', project: 0, question: 'What did Agnes say about photographs?' },
  { title: 'Who carries the lathe?', project: 1, question: 'Who carries the lathe?' },
  { title: 'Spring and neap tides', question: 'When are the tides highest?' },
  { title: 'Before the socket is tested', question: 'What does the electrician do?' },
  { title: 'First questions', question: 'What can you find?', archived: true },
];

/** Adds projects, and threads that consist of a question to the assistant and its answer. */
export async function addSampleWork(store: Store, uid: number) {
  const { state, collections, search } = store;
  // Comes before the questions, so that the index includes conversations added just before.
  await search.index.update();
  const began = inDays(-14);
  for (const project of projects) {
    // The owner's name is fixed, whichever uid is passed, and the owner is the only member.
    const owner = { userId: BigInt(uid), displayName: 'Sam' };
    const times = { createdAt: began, updatedAt: began };
    const message = { ...project, ...times, owner, role: ProjectRole.OWNER, memberCount: 1 };
    projectsOf(state).put(uid, project.projectId, create(ProjectSchema, message));
  }
  for (const [index, { title, project, question, archived }] of threads.entries()) {
    const sessionId = `sample-thread-${index + 1}`;
    // Threads lie 20 hours apart, going back: the first is 20 hours old, the second 40, the sixth
    // 120, which is five days. The first in the list is thus the newest.
    const createdAt = inDays((-20 / 24) * (index + 1));
    const { answer, references } = await findAnswer(store, question, {
      among: ownConversations(collections, uid),
      language: 'en',
    });
    // `messageCount` has to match the two messages below. Both carry the same time, so only their
    // place in the list puts the question before the answer. `project` is compared with
    // `undefined` because 0 is a valid position.
    const thread = create(GetProfileChatSessionMessagesResponseSchema, {
      session: {
        sessionId,
        title,
        projectId: project === undefined ? '' : projects[project]!.projectId,
        archived,
        messageCount: 2,
        createdAt,
        updatedAt: createdAt,
      },
      messages: [
        {
          messageId: `${sessionId}-question`,
          role: ProfileChatMessageRole.USER,
          content: question,
          createdAt,
        },
        {
          messageId: `${sessionId}-answer`,
          role: ProfileChatMessageRole.ASSISTANT,
          status: ProfileChatMessageStatus.COMPLETED,
          content: answer,
          references,
          createdAt,
        },
      ],
    });
    threadsOf(state).put(uid, sessionId, thread);
  }
}
