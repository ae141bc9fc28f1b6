/*
 * Collects the pages of a thread one after another while its tool proposals load in parallel. If
 * either part fails, the whole load rejects.
 */
import { chatApi, chatSessionsApi } from '../api.ts';
import type { ProfileChatMessage } from './history.ts';
import type { ProfileChatSession } from './session.ts';

/** Every message of a thread, and the thread itself. */
export async function loadAllChatSessionMessages(sessionId: string) {
  const messages: ProfileChatMessage[] = [];
  // Holds the tokens already requested. A next token found here ends the loop, so a repeated token
  // can't keep it running.
  const read = new Set<string>();
  let session: ProfileChatSession | undefined;
  let token = '';
  do {
    read.add(token);
    const page = await chatSessionsApi.getChatSessionMessages(sessionId, token || undefined);
    messages.push(...page.messages);
    // Keeps the session of the first page that has one.
    session ??= page.session;
    token = page.next_page_token;
  } while (!read.has(token));
  return { session, messages };
}

/** All that the service keeps of a thread. */
export async function loadSessionHistory(sessionId: string) {
  const [thread, proposals] = await Promise.all([
    loadAllChatSessionMessages(sessionId),
    chatApi.listProfileChatToolProposals(sessionId),
  ]);
  return { ...thread, proposals };
}
