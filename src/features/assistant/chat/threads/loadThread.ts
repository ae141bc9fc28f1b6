import { collectAllPages } from '#transport/calls/pages.ts';
import { chatApi, chatSessionsApi } from '../api.ts';
import type { ProfileChatSession } from './session.ts';

/** Every message of a thread, and the thread itself. */
export async function loadThreadMessages(threadId: string) {
  let thread: ProfileChatSession | undefined;
  const messages = await collectAllPages(async (token) => {
    const page = await chatSessionsApi.getChatSessionMessages(threadId, token);
    thread ??= page.session;
    return page;
  });
  return { thread, messages };
}

/** All that the service keeps of a thread. */
export async function loadThread(threadId: string) {
  const [thread, proposals] = await Promise.all([
    loadThreadMessages(threadId),
    chatApi.listProfileChatToolProposals(threadId),
  ]);
  return { ...thread, proposals };
}
