import { service } from '#base/testing/service.ts';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { keepDraftFiles, readDraftFiles } from '#transport/session/draftFiles.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { rememberMeetingFile } from './meeting/meetingFiles.ts';
import { keptMessageViews } from './threads/keptMessages.ts';
import { loadThread } from './threads/loadThread.ts';
import { chatSessionsApi, chatTurnsApi } from './api.ts';
import { executionModeOf } from './chatState.ts';
import { useChatStore } from './chatStore.ts';
import { activeThread, threadsOfProject } from './threads/threadLists.ts';
import { type ChatThread, isAnswering } from './threads/thread.ts';
import { momentsApi } from '#models/moments/api.ts';
import { prepareTurn } from './send/prepareTurn.ts';
import { createSending } from './send/sending.ts';
import { t } from '#i18n/texts.ts';
import { toChatInput } from './input.ts';
import { firstTurnsUnderWay, rememberTurn } from './turns/turnsUnderWay.ts';

const store = () => useChatStore.getState();
const thread = () => activeThread(store());
const next = () => thread().next;
const write = (text: string) => store().changeNext(thread().key, { text });
const answer = () => thread().messages.at(-1)!;
const said = () => thread().messages.map(({ text }) => text);
/** What the service keeps of the thread. */
const kept = async () => {
  const { messages } = await loadThread(thread().threadId!);
  return messages.map(({ content }) => content);
};
const sent = async (call: string) =>
  (await service.requests())
    .filter((request) => request.call === call)
    .map(({ body }) => body as { idempotency: { key: string } });
const untilItSpeaks = () => expect.poll(() => answer().text).toMatch(/\w /);

const isTides = ({ title }: ChatThread) => title === 'Spring and neap tides';

const question = 'When are the tides highest?';
const stream = 'POST /profile/chat:stream';
const stopping = 'POST /profile/chat:stop';

beforeEach(async () => {
  await service.reset();
  resetSession();
  localStorage.clear();
  sessionStorage.clear();
  storeTokens(await service.signIn());
});

/** A second copy of the store knows as little as a page that has just been loaded. */
const loadAgain = () =>
  import(/* @vite-ignore */ `./chatStore.ts?${crypto.randomUUID()}`) as Promise<
    typeof import('./chatStore.ts')
  >;

/** What a new thread holds when the page is loaded again. */
async function foundAgain(): Promise<string> {
  const { useChatStore: reloaded } = await loadAgain();
  const { activeKey, findUnsent } = reloaded.getState();
  await findUnsent(activeKey);
  return activeThread(reloaded.getState()).next.text;
}

test('an answer that is cut off goes on by itself, with no word twice or missing', async () => {
  await service.script(stream, { cutAfter: 6 });
  await store().ask(question);
  expect(thread()).toMatchObject({ turn: undefined, failure: undefined });
  expect(answer()).toMatchObject({ pending: false, references: [{ external_id: '3' }] });
  expect(said()).toEqual(await kept());
  expect(await sent(stream)).toHaveLength(2);
});

test('a turn that lost its connection for good is taken up again where the user asks for it', async () => {
  await service.script(stream, { cutAfter: 6 });
  await service.script(stream, { status: 500 });
  await store().ask(question);
  expect(answer()).toMatchObject({ status: 'failed', pending: false });
  expect(thread()).toMatchObject({
    failure: { remedy: 'retry' },
    turn: { state: 'failed', input: { display_text: question } },
  });

  await store().retryAsk();
  expect(thread()).toMatchObject({ failure: undefined, turn: undefined });
  expect(said()).toEqual(await kept());
  expect(new Set((await sent(stream)).map(({ idempotency }) => idempotency.key)).size).toBe(1);
});

test('a meeting that still went on when it was asked about is no text file after a reload', () => {
  const meeting = { kind: 'moment', title: 'Plan', moment_id: 3 } as const;
  rememberMeetingFile(7, meeting);
  const question = {
    message_id: 'q',
    role: 'user' as const,
    content: 'So far?\n[文件: Plan.txt]',
    input_content: [
      { type: 'text' as const, text: 'So far?' },
      { type: 'file' as const, asset_id: 7 },
    ],
    references: [],
    artifacts: [],
    tool_calls: [],
  };
  expect(keptMessageViews([question])[0]!.inputReferences).toEqual([meeting]);
});

test('a refused turn is sent anew, as another one', async () => {
  await service.script(stream, { status: 400 });
  await store().ask(question);
  expect(thread().messages).toHaveLength(1);
  await store().retryAsk();
  const [refused, taken] = await sent(stream);
  expect(taken!.idempotency.key).not.toBe(refused!.idempotency.key);
  expect(thread().messages[0]!.id).toBe(taken!.idempotency.key);
  expect(said()).toEqual(await kept());
});

test('a failed turn of a thread that is deleted is not sent again', async () => {
  await service.script(stream, { cutAfter: 6 });
  await service.script(stream, { status: 500 });
  await store().ask(question);
  const { key } = thread();
  store().setExecutionMode('chat');
  await service.hold(stopping);
  const again = store().retryAsk();
  await store().deleteThread(key);
  await service.release();
  await again;
  store().setExecutionMode('auto');
  expect(await sent(stream)).toHaveLength(2);
});

test('who tries again in another mode can stop that before it is sent', async () => {
  await service.script(stream, { status: 500 });
  await store().ask(question);
  store().setExecutionMode('chat');
  await service.hold(stopping);
  const again = store().retryAsk();
  store().cancelChat();
  await service.release();
  await again;
  expect(thread().turn).toMatchObject({ state: 'failed' });
  expect(await sent(stream)).toHaveLength(1);
  // A page that is loaded again would send it under the key that the service has ended.
  expect(firstTurnsUnderWay()).toEqual([]);
  await store().retryAsk();
  store().setExecutionMode('auto');
  expect(said()).toEqual(await kept());
});

/** Stops an answer in the middle of its words. The service takes its time. */
async function stopSlowly(): Promise<void> {
  await service.holdProcessing();
  const asked = store().ask(question);
  await untilItSpeaks();
  await service.hold(stopping);
  store().cancelChat();
  await asked;
}

test('the next question waits until the service has stopped the last answer', async () => {
  await stopSlowly();
  expect(answer()).toMatchObject({ status: 'stopped', pending: false });
  expect(thread().turn).toMatchObject({ state: 'stopped', messageId: answer().id });

  const next = store().continueStopped();
  expect(thread()).toMatchObject({ turn: { state: 'running' } });
  expect(await sent(stream)).toHaveLength(1);
  await service.release();
  await next;
  const [asked, cut, ...rest] = said();
  const [keptQuestion, keptCut, ...keptRest] = await kept();
  expect([asked, ...rest]).toEqual([keptQuestion, ...keptRest]);
  expect(keptCut!.startsWith(cut!)).toBe(true);
});

test('a question that waits for a slow stop can be stopped at once', async () => {
  await stopSlowly();
  const next = store().ask('And neap?');
  store().cancelChat();
  await next;
  expect(thread().turn).toMatchObject({ state: 'unsent', input: { display_text: 'And neap?' } });
  await store().refreshThread(thread().key);
  expect(said()).toContain('And neap?');
  await service.release();
  await expect.poll(() => thread().stopping).toBeUndefined();
  expect([await sent(stream), await sent(stopping)]).toMatchObject([[{}], [{}]]);
  await store().retryAsk();
  expect((await kept()).slice(-2)).toEqual(said().slice(-2));
  expect(await kept()).toContain('And neap?');
});

test('a question that was stopped before it was sent gives way to the next one', async () => {
  await stopSlowly();
  const unsent = store().ask('And neap?');
  store().cancelChat();
  await unsent;
  await service.release();
  await expect.poll(() => thread().stopping).toBeUndefined();
  const before = said().slice(0, -1);
  await store().ask('And spring?');
  expect(said().slice(0, -1)).toEqual([...before, 'And spring?']);
});

test('a question that was stopped before its page heard of it is not asked twice', async () => {
  await service.script(stream, { cutAfter: 0 });
  const asked = store().ask(question);
  await expect.poll(() => sent(stream)).toHaveLength(1);
  store().cancelChat();
  await asked;
  await expect.poll(() => thread().stopping).toBeUndefined();
  expect(thread().turn).toMatchObject({ state: 'stopped' });
  expect(await foundAgain()).toBe('');
  await store().continueStopped();
  expect((await kept()).filter((text) => text === question)).toHaveLength(1);
});

test('a question that may have been stopped is not asked twice either', async () => {
  await service.script(stream, { cutAfter: 0 });
  await service.script(stopping, { status: 400 });
  const asked = store().ask(question);
  await expect.poll(() => sent(stream)).toHaveLength(1);
  store().cancelChat();
  await asked;
  await expect.poll(() => thread().failure).toMatchObject({ remedy: 'retry' });
  await store().retryAsk();
  expect(said()).toEqual(await kept());
});

test('an answer is stopped although the line breaks at that moment', async () => {
  await service.holdProcessing();
  const asked = store().ask(question);
  await untilItSpeaks();
  await service.script(stopping, { drop: 'request' });
  store().cancelChat();
  await asked;
  await expect.poll(() => thread().stopping).toBeUndefined();
  await service.release();
  const { messages } = await loadThread(thread().threadId!);
  expect(messages.at(-1)).toMatchObject({ status: 'stopped' });
});

test('what was heard of an answer stays while the service stops it', async () => {
  await stopSlowly();
  const heard = said();
  await store().refreshThread(thread().key);
  expect(said()).toEqual(heard);
  expect(thread().turn).toMatchObject({ state: 'stopped', messageId: answer().id });
  await service.release();
  await expect.poll(() => thread().stopping).toBeUndefined();
});

test('a page that is loaded again goes on with the answer that was coming', async () => {
  const first = store().ask(question);
  await untilItSpeaks();
  const sessionId = thread().threadId!;
  const { useChatStore: reloaded } = await loadAgain();
  expect(await reloaded.getState().openThread(sessionId)).toBe(true);
  await first;
  await expect.poll(() => isAnswering(activeThread(reloaded.getState()))).toBe(false);
  expect(activeThread(reloaded.getState()).messages.map(({ text }) => text)).toEqual(await kept());
});

test('the first question of a thread is not lost with the page that asked it', async () => {
  await service.hold(stream);
  const first = store().ask('Who carries the lathe?');
  await expect.poll(() => sessionStorage.getItem('vorlane.chat.turns')).toContain('lathe');
  const { useChatStore: reloaded } = await loadAgain();
  const loading = reloaded.getState().loadThreads();
  await service.release();
  await Promise.all([first, loading]);
  await expect.poll(() => isAnswering(activeThread(reloaded.getState()))).toBe(false);
  const { messages, threadId } = activeThread(reloaded.getState());
  expect(threadId).toBe(thread().threadId);
  expect(messages.map(({ text }) => text)).toEqual(await kept());
  const { threads } = reloaded.getState();
  expect(new Set(threads.map((thread) => thread.threadId)).size).toBe(threads.length);
});

test('the first threads are shown while the others are still read, and one deleted meanwhile stays away', async () => {
  const { items } = await chatSessionsApi.listChatSessions('', undefined, true);
  let readOn = () => {};
  const later = new Promise<void>((resolve) => (readOn = resolve));
  const list = vi.spyOn(chatSessionsApi, 'listChatSessions').mockImplementation(async (token) => {
    if (!token) return { items: items.slice(0, 2), next_page_token: 'rest' };
    await later;
    // Where one has gone, another comes twice.
    return { items: items.slice(1), next_page_token: '' };
  });
  const { useChatStore: reloaded } = await loadAgain();
  const shown = () => reloaded.getState().threads.flatMap(({ threadId }) => threadId ?? []);
  const loading = reloaded.getState().loadThreads();
  const ids = items.map(({ session_id }) => session_id);
  await expect.poll(shown).toEqual(ids.slice(0, 2));
  expect(reloaded.getState().threadsReady).toBe(true);
  const [first] = reloaded.getState().threads.filter(({ threadId }) => threadId === ids[0]);
  await reloaded.getState().deleteThread(first!.key);
  readOn();
  await loading;
  expect(shown()).toEqual(ids.slice(1));
  list.mockRestore();
});

test('a question that waits in the window is asked neither by somebody else nor for a deleted thread', async () => {
  const input = { display_text: 'Who moves out?', content: [] };
  rememberTurn({ idempotencyKey: 'first', input });
  storeTokens(await service.signIn('new@example.com'));
  await store().loadThreads();
  expect(said()).toEqual([]);
  expect(await sent(stream)).toEqual([]);

  storeTokens(await service.signIn());
  await service.script(stream, { status: 500 });
  await store().ask(question);
  const waiting = () => firstTurnsUnderWay().map(({ input }) => input.display_text);
  expect(waiting()).toEqual([question, 'Who moves out?']);
  await store().deleteThread(thread().key);
  expect(waiting()).toEqual(['Who moves out?']);
});

test('words that are written in a thread stay out of others when it is deleted elsewhere', async () => {
  await store().ask(question);
  const { key, threadId } = thread();
  write('And the neap');
  await chatSessionsApi.deleteChatSession(threadId!);
  await store().loadThreads();
  expect(thread()).toMatchObject({ key, messages: [] });
  expect(thread().threadId).toBeUndefined();
  expect(next().text).toBe('And the neap');
});

test('words that wait in a new thread stay when another one with words is deleted elsewhere', async () => {
  write('For a new one');
  const { useChatStore: other } = await loadAgain();
  await other.getState().ask(question);
  const { threadId } = activeThread(other.getState());
  await store().openThread(threadId!);
  write('And the neap');
  await chatSessionsApi.deleteChatSession(threadId!);
  await store().loadThreads();
  expect(thread().threadId).toBeUndefined();
  const both = 'And the neap\n\nFor a new one';
  expect(next().text).toBe(both);
  expect(await foundAgain()).toBe(both);
});

test('words and files in a thread that was deleted while no page was open are found in a new one', async () => {
  await store().ask(question);
  const { threadId } = thread();
  const left = { [threadId!]: 'And the neap', 'new ': 'For a new one' };
  resetSession();
  sessionStorage.clear();
  localStorage.setItem('vorlane.chatDrafts.1.texts', JSON.stringify(left));
  storeTokens(await service.signIn());
  await keepDraftFiles(`question ${threadId}`, [new File(['Birch or oak?'], 'wood.txt')]);
  await chatSessionsApi.deleteChatSession(threadId!);
  await store().loadThreads();
  expect(next().text).toBe('For a new one\n\nAnd the neap');
  const names = (files: File[]) => files.map(({ name }) => name);
  await expect.poll(() => names(next().attachments)).toEqual(['wood.txt']);
  const keptAt = async (place: string) => names(await readDraftFiles(`question ${place}`));
  await expect.poll(() => keptAt(threadId!)).toEqual([]);
  expect(await keptAt('new ')).toEqual(['wood.txt']);
});

test('words and files for a project that the user no longer has are found in a personal thread', async () => {
  localStorage.setItem('vorlane.chatDrafts.1.texts', '{"new gone":"From an earlier page"}');
  store().beginThread('gone');
  await service.script(stream, { status: 404 });
  await store().ask('Who moves out?');
  const plan = new File(['plan'], 'plan.txt');
  await store().findUnsent(thread().key);
  store().changeNext(thread().key, { attachments: [plan] });
  await store().leaveProject('gone');
  store().beginThread();
  expect(next().text).toBe('Who moves out?\n\nFrom an earlier page');
  expect(next().attachments).toEqual([plan]);
  expect(localStorage.getItem('vorlane.chatDrafts.1.texts')).not.toContain('gone');
  // Whoever looks for the project once more has sent them meanwhile.
  write('');
  await store().leaveProject('gone');
  expect(next().text).toBe('');
});

test('what waits for a project that was deleted while nobody looked is found in a personal thread', async () => {
  await keepDraftFiles('question new lost', [new File(['roof'], 'roof.txt')]);
  resetSession();
  localStorage.setItem('vorlane.chatDrafts.1.texts', '{"new gone":"Who moves out?"}');
  storeTokens(await service.signIn());
  await store().loadThreads();
  const found = () =>
    threadsOfProject(store().threads).flatMap(({ next: { text, attachments } }) => [
      text,
      ...attachments.map(({ name }) => name),
    ]);
  await expect.poll(found).toEqual(expect.arrayContaining(['Who moves out?', 'roof.txt']));
});

test('first questions that failed wait for their writer after a reload, each in its thread', async () => {
  await service.script(stream, { status: 500 }, 2);
  await store().ask('Who carries the lathe?');
  store().beginThread();
  await store().ask('Who moves out?');
  const asked = (await sent(stream)).length;
  const { useChatStore: reloaded } = await loadAgain();
  await reloaded.getState().loadThreads();
  const failed = reloaded.getState().threads.filter(({ turn }) => turn);
  expect(failed.map(({ title, turn }) => [title, turn!.state])).toEqual([
    ['Who carries the', 'failed'],
    ['Who moves out?', 'failed'],
  ]);
  expect(await sent(stream)).toHaveLength(asked);
  await reloaded.getState().retryAsk();
  expect(activeThread(reloaded.getState())).toMatchObject({ failure: undefined });
});

test('a question that found no network waits for its writer, also after a reload', async () => {
  await service.script(stream, { drop: 'request' }, 9);
  await store().ask('Who carries the lathe?');
  expect(thread().turn).toMatchObject({ state: 'failed' });
  await expect.poll(firstTurnsUnderWay).toMatchObject([{ failure: thread().failure }]);
  await service.reset();
  const { useChatStore: reloaded } = await loadAgain();
  await reloaded.getState().loadThreads();
  expect(activeThread(reloaded.getState()).turn).toMatchObject({ state: 'failed' });
  expect(await sent(stream)).toEqual([]);
});

test('a window that was open during an update still knows what had failed', () => {
  const failure = { chatError: 'No answer', chatErrorRetryable: true };
  const turns = [{ idempotencyKey: 'first', input: toChatInput(question), failure }];
  sessionStorage.setItem('vorlane.chat.turns', JSON.stringify({ userId: 1, turns }));
  expect(firstTurnsUnderWay()).toMatchObject([
    { failure: { message: 'No answer', remedy: 'retry' } },
  ]);
});

test('a question of a window that is opened again the next day waits for its writer', async () => {
  rememberTurn({ idempotencyKey: 'first', input: toChatInput(question) });
  vi.useFakeTimers({ now: Date.now() + 86_400_000, toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  await store().loadThreads();
  expect(thread()).toMatchObject({ turn: { state: 'failed' }, failure: { remedy: 'retry' } });
  expect(await sent(stream)).toEqual([]);
  await store().retryAsk();
  expect(said()).toEqual(await kept());
});

test('the mode of a question stays while its file is sent, whatever thread is shown', async () => {
  const { executionMode } = store();
  store().changeNext(thread().key, { preparing: new AbortController() });
  store().beginThread();
  store().setExecutionMode('chat');
  expect(store().executionMode).toBe(executionMode);
});

test('the assistant acts as freely as its user has chosen, whoever else was at the device', async () => {
  localStorage.setItem('vorlane.chat.executionMode', 'ask');
  expect(executionModeOf(store())).toBe('ask');
  localStorage.removeItem('vorlane.chat.executionMode');
  store().setExecutionMode('ask');
  resetSession();
  storeTokens(await service.signIn('maud@example.com'));
  expect(executionModeOf(store())).toBe('auto');
  store().setExecutionMode('chat');
  resetSession();
  storeTokens(await service.signIn());
  expect(executionModeOf(store())).toBe('ask');
});

test('a first question that failed is given up for the next one, also after a reload', async () => {
  await service.script(stream, { status: 500 });
  await store().ask('Who carries the lathe?');
  const { useChatStore: reloaded } = await loadAgain();
  await reloaded.getState().loadThreads();
  await reloaded.getState().ask(question);
  expect(firstTurnsUnderWay()).toEqual([]);
});

test('a question in a thread that was deleted elsewhere begins a new one when it is sent again', async () => {
  await store().ask(question);
  const { key, threadId } = thread();
  await chatSessionsApi.deleteChatSession(threadId!);
  await store().ask('And neap?');
  expect(thread()).toMatchObject({
    key,
    failure: { message: expect.any(String) as string },
    turn: { state: 'failed', input: { display_text: 'And neap?' } },
  });
  expect(said()).toEqual(['And neap?']);
  expect(next().text).toBe('');
  expect(await foundAgain()).toBe('And neap?');
  await store().retryAsk();
  expect(await foundAgain()).toBe('');
  expect(thread().failure).toBeUndefined();
  expect(said()).toEqual(await kept());
});

test('a question whose thread is deleted elsewhere while its answer comes can be sent again', async () => {
  await service.holdProcessing();
  const turn = store().ask(question);
  await untilItSpeaks();
  await chatSessionsApi.deleteChatSession(thread().threadId!);
  await service.release();
  await turn;
  expect(thread()).not.toHaveProperty('threadId');
  expect(thread()).toMatchObject({
    turn: { state: 'failed' },
    failure: { message: expect.stringContaining('deleted elsewhere') as string },
  });
  expect(said()).toEqual([question]);
});

test('a question that is stopped while its thread turns out to be deleted elsewhere can be sent again', async () => {
  await store().ask(question);
  const { title, threadId } = thread();
  await chatSessionsApi.deleteChatSession(threadId!);
  const look = `GET /profile/chat/sessions/${threadId}/messages`;
  await service.hold(look);
  const stopped = { status: 200, body: { session_id: threadId }, held: true };
  await service.script(stopping, stopped);
  const turn = store().ask('And neap?');
  await expect.poll(() => sent(look)).toHaveLength(1);
  store().cancelChat();
  await service.release();
  await turn;
  expect(thread()).toMatchObject({ title, turn: { state: 'failed' } });
  expect(said()).toEqual(['And neap?']);
  await store().retryAsk();
  expect(said()).toEqual(await kept());
});

test('whoever begins a thread gets a new one, also while the first question of another is made ready', () => {
  const { key } = thread();
  store().changeNext(key, { preparing: new AbortController() });
  store().beginThread();
  expect(thread().key).not.toBe(key);
});

test('a thread stays where the service knows nothing of its proposals', async () => {
  await store().ask(question);
  const { key, threadId } = thread();
  store().beginThread();
  store().showThread(key);
  await chatTurnsApi.chatWithProfileStream({
    input: toChatInput('And neap?'),
    sessionId: threadId,
  });
  await service.script(`GET /profile/chat/sessions/${threadId}/proposals`, { status: 404 });
  await store().refreshThread(key);
  expect(thread()).toMatchObject({ threadId, failure: undefined });
  expect(said()[2]).toBe('And neap?');
});

test('a thread that is opened again shows what was said in it elsewhere, and what it is called by now', async () => {
  await store().ask(question);
  const { key, threadId } = thread();
  store().beginThread();
  await chatTurnsApi.chatWithProfileStream({
    input: toChatInput('And neap?'),
    sessionId: threadId,
  });
  await chatSessionsApi.renameChatSession(threadId!, 'The sea');
  store().showThread(key);
  await expect.poll(() => said()[2]).toBe('And neap?');
  expect(thread().title).toBe('The sea');
  expect(said()).toEqual(await kept());
});

test('a thread that the page does not know yet is read once when it is opened', async () => {
  await store().ask(question);
  const { threadId } = thread();
  resetSession();
  storeTokens(await service.signIn());
  expect(await store().openThread(threadId!)).toBe(true);
  expect(said()).toEqual(await kept());
  const messages = `GET /profile/chat/sessions/${threadId}/messages`;
  // The second time is that of this test.
  expect(await sent(messages)).toHaveLength(2);
});

test('a question that needs a connection goes on when its writer comes back from connecting', async () => {
  const refused = { status: 409, body: { code: 'CONNECTOR_NOT_CONNECTED' } };
  await service.script(stream, refused);
  await store().ask(question);
  expect(thread()).toMatchObject({ failure: { remedy: 'connect' } });
  expect(thread().failure!.message).toContain('isn’t connected');
  await store().loadThreads();
  expect(await sent(stream)).toHaveLength(1);
  const { useChatStore: reloaded } = await loadAgain();
  await reloaded.getState().loadThreads();
  await expect.poll(() => activeThread(reloaded.getState()).threadId).toBeDefined();
  await expect.poll(() => isAnswering(activeThread(reloaded.getState()))).toBe(false);
  expect(activeThread(reloaded.getState()).messages).toMatchObject([{ text: question }, {}]);
  // Under the same key the service would repeat its failure.
  const [refusedTurn, goneOn] = await sent(stream);
  expect(goneOn!.idempotency.key).not.toBe(refusedTurn!.idempotency.key);
});

test('a thread that begins while the list is read stays, with all that the page knows of it', async () => {
  await service.hold('GET /profile/chat/sessions');
  const reading = store().loadThreads();
  await service.holdProcessing();
  const turn = store().ask(question);
  await untilItSpeaks();
  const { key } = thread();
  store().cancelChat();
  await turn;
  await service.release();
  await reading;
  expect(thread()).toMatchObject({ key, turn: { messageId: answer().id } });
  await store().loadThreads();
  expect(thread()).toMatchObject({ key, turn: { messageId: answer().id } });
  const sameThread = ({ threadId }: ChatThread) => threadId === thread().threadId;
  expect(store().threads.filter(sameThread)).toHaveLength(1);
});

test('after a failure the list of threads can be read again', async () => {
  await service.script('GET /profile/chat/sessions', { status: 400 });
  await store().loadThreads();
  expect(store().threadsError).toBeDefined();
  await store().loadThreads();
  expect(store().threadsError).toBeUndefined();
  expect(store().threads.length).toBeGreaterThan(5);
});

test('a list that was read before the user named and archived a thread changes neither', async () => {
  await store().loadThreads();
  const {
    key,
    threadId: sessionId,
    title,
  } = store().threads.findLast((thread) => !isTides(thread) && !thread.archived)!;
  const body = { sessions: [{ sessionId, title }] };
  await service.script('GET /profile/chat/sessions', { held: true, status: 200, body });
  const reading = store().loadThreads();
  await store().renameThread(key, 'The sea');
  await store().setThreadArchived(key, true);
  await service.release();
  await reading;
  const isSame = (thread: ChatThread) => thread.key === key;
  expect(store().threads.find(isSame)).toMatchObject({ title: 'The sea', archived: true });
});

test('a thread that is deleted while the list of its project is read stays away', async () => {
  await store().ask(question);
  const { key, threadId: sessionId, title } = thread();
  const body = { sessions: [{ sessionId, title }] };
  await service.script('GET /profile/chat/sessions', { held: true, status: 200, body });
  const reading = store().loadProjectThreads('p1');
  await store().deleteThread(key);
  await service.release();
  await reading;
  expect(store().threads.map(({ threadId }) => threadId)).not.toContain(sessionId);
});

test('an empty thread, and what the user prepares in it, stays in its project', () => {
  const { key } = thread();
  store().beginThread('p1');
  const inProject = thread();
  expect(inProject.projectId).toBe('p1');
  expect(inProject.key).not.toBe(key);
  store().beginThread();
  expect(thread()).toMatchObject({ key, projectId: undefined });
  store().beginThread('p1');
  expect(thread().key).toBe(inProject.key);
});

test('what is said while a thread is being loaded comes after what was said before', async () => {
  await store().loadThreads();
  const { key } = store().threads.find(isTides)!;
  await service.hold('GET /profile/chat/sessions/*/messages');
  store().showThread(key);
  const turn = store().ask('When are the tides highest?');
  await untilItSpeaks();
  await service.release();
  await turn;
  await expect.poll(() => thread().historyLoaded).toBe(true);
  expect(said()).toEqual(await kept());
});

test('a thread whose messages cannot be loaded still tells why its question has no answer', async () => {
  const history = 'GET /profile/chat/sessions/*/messages';
  await store().loadThreads();
  const { key } = store().threads.find(isTides)!;
  await service.script(history, { status: 400 }, 2);
  store().showThread(key);
  await expect.poll(() => thread().historyError).toBeDefined();
  await service.script(stream, { status: 400 });
  await store().ask(question);
  const { failure } = thread();
  store().showThread(key);
  await expect.poll(() => thread().historyError).toBeDefined();
  expect(failure).toBeDefined();
  expect(thread().failure).toBe(failure);
});

test('a question that was asked before is shown again while its thread is being loaded', async () => {
  await store().ask('Continue');
  const { threadId } = thread();
  resetSession();
  storeTokens(await service.signIn());
  await store().loadThreads();
  await service.hold('GET /profile/chat/sessions/*/messages');
  store().showThread(store().threads.find((each) => each.threadId === threadId)!.key);
  await service.script(stream, { status: 400 });
  await store().ask('Continue');
  await service.release();
  await expect.poll(() => thread().historyLoaded).toBe(true);
  expect(said().filter((text) => text === 'Continue')).toHaveLength(2);
});

test('a question about a recording and a document shows once, also where its thread was being loaded', async () => {
  const { moments } = await momentsApi.listMoments();
  const { id, title } = moments.find((moment) => moment.title.startsWith('Evening class'))!;
  const document = { id: 'plan', title: 'Plan' };
  const asked = await prepareTurn(
    {
      text: 'Does the plan fit the tides?',
      document,
      attachments: [],
      momentIds: [],
      meeting: { reference: { kind: 'moment', id, title }, title },
      references: [{ kind: 'file', title: document.title }],
    },
    new AbortController().signal,
  );
  await store().loadThreads();
  await service.hold('GET /profile/chat/sessions/*/messages');
  store().showThread(store().threads.find(isTides)!.key);
  const turn = store().ask(asked);
  await untilItSpeaks();
  await service.release();
  await turn;
  await expect.poll(() => thread().historyLoaded).toBe(true);
  expect(said().filter((text) => text === asked.display_text)).toHaveLength(1);
});

test('a thread that comes late does not replace the one to which the user has gone on', async () => {
  await store().ask(question);
  const asked = thread().threadId!;
  resetSession();
  storeTokens(await service.signIn());
  await service.hold('GET /profile/chat/sessions/*/messages');
  const leaving = new AbortController();
  const opening = store().openThread(asked, leaving.signal);
  await store().loadThreads();
  store().showThread(store().threads.find(isTides)!.key);
  leaving.abort();
  await service.release();
  expect(await opening).toBe(true);
  expect(isTides(thread())).toBe(true);
  expect(await store().openThread(asked)).toBe(true);
  expect(said()[0]).toBe(question);
});

test('a proposal is carried out once it is approved, and tells when it cannot be', async () => {
  await store().ask('Remind me to water the plants');
  const [proposal] = thread().proposals;
  const resolution = 'POST /profile/chat/proposals/*:resolve';
  await service.script(resolution, { status: 500 });
  await store().resolveProposal(proposal!.proposal_id, 'approve', proposal!.arguments);
  expect(thread()).toMatchObject({ proposalError: { proposalId: proposal!.proposal_id } });
  expect(thread().messages).toHaveLength(2);

  await store().resolveProposal(proposal!.proposal_id, 'approve', proposal!.arguments);
  expect(thread()).toMatchObject({ turn: undefined, proposalError: undefined });
  expect(thread().proposals).toMatchObject([{ status: 'executed' }]);
  expect(answer()).toMatchObject({ text: 'Done.', toolCalls: [{ status: 'succeeded' }] });
});

test('a question that its writer has sent from another page since is not sent again', async () => {
  let retry = async () => {};
  const { submit } = createSending(
    { kind: 'thread' },
    {
      show: () => () => {},
      report(_failure, told) {
        retry = told!.action!.onClick as typeof retry;
        return () => {};
      },
      t,
      isShown: () => false,
    },
  );
  write(question);
  store().changeNext(thread().key, { attachments: [new File(['Low at noon'], 'tides.txt')] });
  await service.script('POST /moment-assets/uploads:initiate', { status: 400 });
  await submit(question);
  await submit(question);
  await retry();
  expect(await sent(stream)).toHaveLength(1);
});

test('words that are made ready while something else is asked wait in their place', async () => {
  const { submit } = createSending(
    { kind: 'thread' },
    { show: () => () => {}, report: () => () => {}, t, isShown: () => true },
  );
  write(question);
  await service.holdProcessing();
  const sending = submit(question);
  const other = store().ask('What does the electrician do?');
  await sending;
  expect(next().text).toBe(question);
  await service.release();
  await other;
});

test('a question that waits for a slow stop is in its field when it is stopped, too', async () => {
  const { submit, stop } = createSending(
    { kind: 'thread' },
    { show: () => () => {}, report: () => () => {}, t, isShown: () => true },
  );
  await service.holdProcessing();
  const first = store().ask(question);
  await untilItSpeaks();
  await service.hold(stopping);
  stop();
  await first;
  write('And neap?');
  const second = submit('And neap?');
  await expect.poll(() => sent(stopping)).toHaveLength(1);
  stop();
  await second;
  expect(next().text).toBe('And neap?');
  await service.release();
  await submit('And neap?');
  expect(await kept()).toContain('And neap?');
});

test('a question that its file makes too long stays in its field', async () => {
  const show = vi.fn(() => () => {});
  const document = { id: 'd1', title: 'Minutes' };
  const { submit } = createSending(
    { kind: 'thread' },
    { show, report: () => () => {}, t, isShown: () => true },
  );
  store().changeNext(thread().key, { document });
  const long = 'a'.repeat(2990);
  write(long);
  await submit(long);
  expect(show).toHaveBeenCalledWith(expect.stringContaining('3000'), 'info');
  expect(next().text).toBe(long);
  write('');
});

test('a file stays the only one of its kind while its thread gets an id and loses it, and replaces none that wait', async () => {
  const names = (files: File[]) => files.map(({ name }) => name);
  const attached = () => names(next().attachments);
  await keepDraftFiles('question new ', [new File(['Birch or oak?'], 'wood.txt')]);
  await store().ask(question);
  const plan = new File(['Sand the table'], 'plan.txt');
  store().changeNext(thread().key, { attachments: [plan] });
  await store().findUnsent(thread().key);
  expect(attached()).toEqual(['plan.txt']);

  await chatSessionsApi.deleteChatSession(thread().threadId!);
  await store().loadThreads();
  expect(thread().threadId).toBeUndefined();
  await expect.poll(attached).toEqual(['wood.txt', 'plan.txt']);
  await store().findUnsent(thread().key);
  expect(attached()).toEqual(['wood.txt', 'plan.txt']);
  expect(names(await readDraftFiles('question new '))).toHaveLength(2);
});

test('a turn that is made ready for a thread that is deleted is heard of no more', async () => {
  const report = vi.fn(() => () => {});
  const { submit } = createSending(
    { kind: 'thread' },
    { show: () => () => {}, report, t, isShown: () => true },
  );
  const sending = submit(question, { moments: [{ id: 404, title: 'Not there' }] });
  await store().deleteThread(thread().key);
  await sending;
  expect(report).not.toHaveBeenCalled();
});

test('nothing of a thread is left when its user signs out', async () => {
  const turn = store().ask(question);
  await untilItSpeaks();
  resetSession();
  await turn;
  expect(thread()).toMatchObject({ messages: [], title: '' });
  expect(thread().turn).toBeUndefined();
  expect(sessionStorage.getItem('vorlane.chat.turns')).toBeNull();
});
