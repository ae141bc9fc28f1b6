import { chatSessionsApi } from '../api.ts';
import type { ProfileChatSession } from './session.ts';

/** Every thread, or every one of a project, with the archived ones. */
export async function listAllChatSessions(projectId?: string): Promise<ProfileChatSession[]> {
  const sessions: ProfileChatSession[] = [];
  const read = new Set<string>();
  let token = '';
  do {
    read.add(token);
    const page = await chatSessionsApi.listChatSessions(token || undefined, projectId, true);
    sessions.push(...page.sessions);
    token = page.next_page_token;
  } while (!read.has(token));
  return sessions;
}
