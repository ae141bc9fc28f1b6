/*
 * Checks through the real chat store that unsent text survives a reload, with questions that go to
 * the test service. `reloadAt` resets the session and signs in again, so a text it returns must
 * come from the browser's storage. `openThread` makes its thread the active one, and `write`
 * changes whichever thread is active, so the order of these calls decides where a text is stored.
 */
import { beforeEach, expect, test } from 'vitest';
import { service } from '#base/testing/service.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { useChatStore } from '../chatStore.ts';
import { activeThread } from '../threads/threadLists.ts';
import { type ChatThread, newChatThread } from '../threads/thread.ts';

/** Signs in on a page that has just been loaded, and opens a thread. Returns the text in its text field. */
async function reloadAt(thread: Partial<ChatThread> = {}, user?: string): Promise<string> {
  resetSession();
  storeTokens(await service.signIn(user));
  return openThread(thread);
}

function openThread(thread: Partial<ChatThread> = {}): string {
  const opened = { ...newChatThread(), ...thread };
  const { threads, restoreText } = useChatStore.getState();
  useChatStore.setState({ threads: [opened, ...threads], activeKey: opened.key });
  // Runs after the thread is in the store, and must fill in the text at once, because the next
  // line reads it.
  restoreText(opened.key);
  return activeThread(useChatStore.getState()).draft.text;
}

function write(text: string): void {
  const { activeKey, changeDraft } = useChatStore.getState();
  changeDraft(activeKey, { text });
}

beforeEach(async () => {
  sessionStorage.clear();
  await service.reset();
  await reloadAt();
});

test('restores an unsent text in its own thread, and only for its user', async () => {
  write('In a new thread');
  openThread({ threadId: 's1' });
  write('In a thread');
  openThread({ projectId: 'p' });
  write('In a project');

  expect(await reloadAt({}, 'new@example.com')).toBe('');
  expect(await reloadAt({ threadId: 's1' })).toBe('In a thread');
  expect(openThread()).toBe('In a new thread');
  // Emptying the text removes only the entry at `new `. The one at `new p` must remain, as the
  // last line checks.
  write('');
  expect(await reloadAt()).toBe('');
  expect(openThread({ projectId: 'p' })).toBe('In a project');
});

test('restores text that is written during the first answer in the thread of this answer', async () => {
  await service.holdProcessing();
  write('What is open?');
  const { ask, activeKey } = useChatStore.getState();
  // Not awaited yet, because the test needs the time in which the question is sent but its answer
  // is held back.
  const asked = ask('What is open?', activeKey, activeThread(useChatStore.getState()).draft);
  write('And who');
  const threadId = () => activeThread(useChatStore.getState()).threadId;
  // Once the thread has its id, the next text belongs to that place and no longer to `new `.
  await expect.poll(threadId).toBeDefined();
  const id = threadId();
  write('And who does it?');
  expect(await reloadAt()).toBe('');
  expect(openThread({ threadId: id })).toBe('And who does it?');
  await service.release();
  await asked;
});

test('restores a failed question, followed by the text that was written after it', async () => {
  await service.script('POST /profile/chat:stream', { status: 400 });
  write('What is open?');
  const { ask, activeKey } = useChatStore.getState();
  // The question fails, so it still counts as unsent and is stored before the text written next.
  await ask('What is open?', activeKey, activeThread(useChatStore.getState()).draft);
  write('And who');
  expect(await reloadAt()).toBe('What is open?\n\nAnd who');
});
