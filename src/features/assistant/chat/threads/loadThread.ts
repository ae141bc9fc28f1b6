import { collectAllPages } from '#transport/calls/pages.ts';
import { chatApi, chatSessionsApi } from '../api.ts';
import type { ProfileChatSession } from './session.ts';

/** Loads all messages of a thread, and the thread itself. */
export async function loadThreadMessages(threadId: string) {
  let thread: ProfileChatSession | undefined;
  const messages = await collectAllPages(async (token) => {
    const page = await chatSessionsApi.getChatSessionMessages(threadId, token);
    thread ??= page.session;
    return page;
  });
  return { thread, messages };
}

/** Loads a thread with its messages and proposals. */
export async function loadThread(threadId: string) {
  const [thread, proposals] = await Promise.all([
    loadThreadMessages(threadId),
    chatApi.listProfileChatToolProposals(threadId),
  ]);
  return { ...thread, proposals };
}
