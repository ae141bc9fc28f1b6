/*
 * Tests the chat store without a page, against a scriptable test service. Most tests ask a
 * question, disturb the turn by a cut stream, an error, a stop or a reload, and then compare the
 * messages in the store (`said`) with those that the service has stored (`kept`). The requests
 * that the service has recorded show how often a question was sent and under which idempotency
 * key. A reloaded page is played by a second copy of the store, which shares only the browser's
 * storage and the service with the first. Storage is therefore cleared before each test.
 */
import { service } from '#base/testing/service.ts';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { rememberMeetingFile } from './meeting/meetingFiles.ts';
import { storedMessageViews } from './threads/storedMessages.ts';
import { loadThread } from './threads/loadThread.ts';
import { chatSessionsApi, chatTurnsApi } from './api.ts';
import { executionModeOf } from './chatState.ts';
import { useChatStore } from './chatStore.ts';
import { placeOf, storeTexts } from './drafts/storedTexts.ts';
import { activeThread } from './threads/threadLists.ts';
import { type ChatThread, isAnswering } from './threads/thread.ts';
import { momentsApi } from '#models/moments/api.ts';
import { prepareTurn } from './send/prepareTurn.ts';
import { createSending } from './send/sending.ts';
import { t } from '#i18n/texts.ts';
import { toChatInput } from './input.ts';
import { turnUnderWay } from './turns/turnsUnderWay.ts';

/**
 * These are functions because the store replaces its objects when they change. A thread that a
 * test keeps in a variable shows the state at that time.
 */
const store = () => useChatStore.getState();
const thread = () => activeThread(store());
const draft = () => thread().draft;
const write = (text: string) => store().changeDraft(thread().key, { text });
const answer = () => thread().messages.at(-1)!;
const said = () => thread().messages.map(({ text }) => text);
/** Returns the texts of all messages that the service has stored for the thread. */
const kept = async () => {
  // Reads past the store, so the result does not depend on what the store has merged. It also adds
  // a request for messages to the recorded ones.
  const { messages } = await loadThread(thread().threadId!);
  return messages.map(({ content }) => content);
};
/**
 * Each attempt is recorded separately, so the length shows how often the store has sent something,
 * and equal keys show that the service can recognize a repetition.
 */
const sent = async (call: string) =>
  (await service.requests())
    .filter((request) => request.call === call)
    .map(({ body }) => body as { idempotency: { key: string } });
/**
 * Waits for a complete word followed by a space, so that a test can interrupt the answer when part
 * of it is already shown.
 */
const untilAnswerBegins = () => expect.poll(() => answer().text).toMatch(/\w /);

const isTides = ({ title }: ChatThread) => title === 'Spring and neap tides';

const question = 'When are the tides highest?';
const stream = 'POST /profile/chat:stream';
const stopping = 'POST /profile/chat:stop';

// Drafts and unfinished turns survive in the browser's storage and would leak into the next test.
// The tokens are stored last, so clearing cannot remove them.
beforeEach(async () => {
  await service.reset();
  resetSession();
  localStorage.clear();
  sessionStorage.clear();
  storeTokens(await service.signIn());
});

/** Imports a second copy of the store, which starts empty, like the store of a reloaded page. */
const loadAgain = () =>
  import(/* @vite-ignore */ `./chatStore.ts?${crypto.randomUUID()}`) as Promise<
    typeof import('./chatStore.ts')
  >;

/** Returns the draft that a reloaded page restores in a new thread. */
async function restoredDraft(): Promise<string> {
  // The import alone restores no text. As on a real page, `restoreText` has to be called for the
  // active thread of the new copy.
  const { useChatStore: reloaded } = await loadAgain();
  const { activeKey, restoreText } = reloaded.getState();
  restoreText(activeKey);
  return activeThread(reloaded.getState()).draft.text;
}

test('resumes an interrupted answer without repeating or losing a word', async () => {
  // The first stream breaks off early. `ask` resumes it by itself with a second request, and the
  // joined text must equal the stored one.
  await service.script(stream, { cutAfter: 6 });
  await store().ask(question);
  expect(thread()).toMatchObject({ turn: undefined, failure: undefined });
  expect(answer()).toMatchObject({ pending: false, references: [{ external_id: '3' }] });
  expect(said()).toEqual(await kept());
  expect(await sent(stream)).toHaveLength(2);
});

test('resumes a failed turn under the same key when the user retries it', async () => {
  await service.script(stream, { cutAfter: 6 });
  // Scripts for the same call are used in order: the first request is cut, and the attempt to
  // resume it fails with 500. Only then does the turn count as failed.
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
  // The set removes duplicates, so a size of 1 means that all attempts had the same key. The
  // service can thus continue the turn instead of answering a second time.
  expect(new Set((await sent(stream)).map(({ idempotency }) => idempotency.key)).size).toBe(1);
});

test('shows a meeting that was sent as a text file as a meeting after a reload', () => {
  const meeting = { kind: 'moment', title: 'Plan', moment_id: 3 } as const;
  // The asset id links the sent file to the meeting. The stored message only knows file 7 and
  // repeats its name in the text, but the view must show one reference, the meeting.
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
  expect(storedMessageViews([question])[0]!.inputReferences).toEqual([meeting]);
});

test('sends a refused question again under a new key', async () => {
  await service.script(stream, { status: 400 });
  await store().ask(question);
  // A refused question has no answer, so it is the only message.
  expect(thread().messages).toHaveLength(1);
  await store().retryAsk();
  const [refused, taken] = await sent(stream);
  // A refusal ends the turn for good, unlike an interruption. The question therefore needs a new
  // key, and its message takes this key as its id instead of appearing twice.
  expect(taken!.idempotency.key).not.toBe(refused!.idempotency.key);
  expect(thread().messages[0]!.id).toBe(taken!.idempotency.key);
  expect(said()).toEqual(await kept());
});

test('does not send a failed question again if its thread is deleted', async () => {
  await service.script(stream, { cutAfter: 6 });
  await service.script(stream, { status: 500 });
  await store().ask(question);
  const { key } = thread();
  // In another mode, the question cannot continue the old turn. The retry first asks the service
  // to stop that turn and waits, which gives the test time to delete the thread.
  store().setExecutionMode('chat');
  await service.hold(stopping);
  const again = store().retryAsk();
  await store().deleteThread(key);
  await service.release();
  await again;
  store().setExecutionMode('auto');
  // These are the two requests from before: the cut one and the failed one. The retry must notice
  // the deletion after its wait.
  expect(await sent(stream)).toHaveLength(2);
});

test('lets the user stop a retry in another execution mode before it is sent', async () => {
  await service.script(stream, { status: 500 });
  await store().ask(question);
  store().setExecutionMode('chat');
  await service.hold(stopping);
  const again = store().retryAsk();
  // Arrives while the retry is still waiting for the old turn to stop, so the new request must not
  // go out. The turn stays failed and can be retried again.
  store().cancelChat();
  await service.release();
  await again;
  expect(thread().turn).toMatchObject({ state: 'failed' });
  expect(await sent(stream)).toHaveLength(1);
  // Otherwise a reloaded page would send the question under the key of the turn that the service has ended.
  expect(turnUnderWay(placeOf(thread()))).toBeUndefined();
  // Nothing is left to stop now, and the question is sent in the mode `chat`.
  await store().retryAsk();
  store().setExecutionMode('auto');
  expect(said()).toEqual(await kept());
});

/** Stops an answer while it is streaming. The response to the stop request is held back until `service.release()`. */
async function stopSlowly(): Promise<void> {
  // The order matters: the answer must have begun before it is stopped, and the stop request must
  // be held before `cancelChat` sends it. `asked` ends at once, although the service has not yet
  // confirmed the stop.
  await service.holdProcessing();
  const asked = store().ask(question);
  await untilAnswerBegins();
  await service.hold(stopping);
  store().cancelChat();
  await asked;
}

test('sends the next question only after the service has stopped the last answer', async () => {
  await stopSlowly();
  expect(answer()).toMatchObject({ status: 'stopped', pending: false });
  expect(thread().turn).toMatchObject({ state: 'stopped' });

  const next = store().continueStopped();
  // The new turn counts as running from the start, but its request waits. The service must end one
  // turn of a thread before it gets the next.
  expect(thread()).toMatchObject({ turn: { state: 'running' } });
  expect(await sent(stream)).toHaveLength(1);
  await service.release();
  await next;
  const [asked, cut, ...rest] = said();
  const [keptQuestion, keptCut, ...keptRest] = await kept();
  expect([asked, ...rest]).toEqual([keptQuestion, ...keptRest]);
  // The service may have stored more words than the page had received when the user clicked
  // “Stop”, so the shown text only has to be the beginning of the stored one.
  expect(keptCut!.startsWith(cut!)).toBe(true);
});

test('stops a question at once while it waits for an earlier stop request', async () => {
  await stopSlowly();
  const next = store().ask('And neap?');
  store().cancelChat();
  await next;
  // The question never reached the service, so its state is `unsent`, not `stopped`. A refresh
  // must keep it, although the stored messages lack it.
  expect(thread().turn).toMatchObject({ state: 'unsent', input: { display_text: 'And neap?' } });
  await store().refreshThread(thread().key);
  expect(said()).toContain('And neap?');
  await service.release();
  await expect.poll(() => thread().stopping).toBeUndefined();
  // Exactly one question and one stop request were sent, both from `stopSlowly`. Stopping an
  // unsent question needs no request.
  expect([await sent(stream), await sent(stopping)]).toMatchObject([[{}], [{}]]);
  await store().retryAsk();
  expect((await kept()).slice(-2)).toEqual(said().slice(-2));
  expect(await kept()).toContain('And neap?');
});

test('replaces a question that was stopped before it was sent with the next question', async () => {
  await stopSlowly();
  const unsent = store().ask('And neap?');
  store().cancelChat();
  await unsent;
  await service.release();
  await expect.poll(() => thread().stopping).toBeUndefined();
  // Leaves out the last message, the unsent “And neap?”. The next question must take its place, so
  // the messages without the final answer are `before` plus “And spring?”.
  const before = said().slice(0, -1);
  await store().ask('And spring?');
  expect(said().slice(0, -1)).toEqual([...before, 'And spring?']);
});

test('does not repeat a stopped question that the service has received', async () => {
  // The stream ends before any word of the answer arrives, but the service has the question. Only
  // the recorded request shows this.
  await service.script(stream, { cutAfter: 0 });
  const asked = store().ask(question);
  await expect.poll(() => sent(stream)).toHaveLength(1);
  store().cancelChat();
  await asked;
  await expect.poll(() => thread().stopping).toBeUndefined();
  expect(thread().turn).toMatchObject({ state: 'stopped' });
  // A received question must not return to the field after a reload, because the user could then
  // send it a second time.
  expect(await restoredDraft()).toBe('');
  await store().continueStopped();
  expect((await kept()).filter((text) => text === question)).toHaveLength(1);
});

test('does not repeat a question if the stop request failed', async () => {
  await service.script(stream, { cutAfter: 0 });
  // After a failed stop request, it is unclear to the page whether the turn still runs. The retry
  // must settle this without a second copy of the question.
  await service.script(stopping, { status: 400 });
  const asked = store().ask(question);
  await expect.poll(() => sent(stream)).toHaveLength(1);
  store().cancelChat();
  await asked;
  await expect.poll(() => thread().failure).toMatchObject({ remedy: 'retry' });
  await store().retryAsk();
  expect(said()).toEqual(await kept());
});

test('repeats a stop request that was lost in the network', async () => {
  await service.holdProcessing();
  const asked = store().ask(question);
  await untilAnswerBegins();
  // The request is lost before the service gets it, so the store has to send it again. The answer
  // is released only after `stopping` has been cleared; otherwise, it could end normally and the
  // test would prove nothing.
  await service.script(stopping, { drop: 'request' });
  store().cancelChat();
  await asked;
  await expect.poll(() => thread().stopping).toBeUndefined();
  await service.release();
  const { messages } = await loadThread(thread().threadId!);
  expect(messages.at(-1)).toMatchObject({ status: 'stopped' });
});

test('keeps the partial answer during a refresh while the service is stopping the turn', async () => {
  await stopSlowly();
  const shown = said();
  // The service still has the turn as running at this time. The refresh must neither replace the
  // partial answer nor the stopped state.
  await store().refreshThread(thread().key);
  expect(said()).toEqual(shown);
  expect(thread().turn).toMatchObject({ state: 'stopped' });
  await service.release();
  await expect.poll(() => thread().stopping).toBeUndefined();
});

test('shows the words that the service has sent between a click on “Stop” and the stop request', async () => {
  // During the delay, the service goes on with the answer, while the page no longer shows new
  // words. After the stop, `cancelChat` refreshes the thread, which brings the missing words.
  await service.script(stopping, { delayMs: 300 });
  const asked = store().ask(question);
  await untilAnswerBegins();
  store().cancelChat();
  await asked;
  await expect.poll(() => thread().stopping).toBeUndefined();
  const stored = await kept();
  await expect.poll(said).toEqual(stored);
});

test.each(['during', 'after'])(
  'continues an answer when the page is reloaded %s it, without asking again',
  async (when) => {
    await store().ask('What can you do?');
    const { threadId } = thread();
    await service.holdProcessing();
    const asked = store().ask(question);
    await untilAnswerBegins();
    // If the page is reloaded before it gets a response, the question is still stored as unsent.
    const unreceivedText = when === 'during' ? question : undefined;
    const next = `${question} And the lowest?`;
    // Writes what a page stores before it is closed. The draft begins with the same words as the
    // unsent question, but it is a text of its own and must be kept whole.
    storeTexts(threadId!, [{ ...thread(), unreceivedText, draft: { ...draft(), text: next } }]);
    const { useChatStore: reloaded } = await loadAgain();
    const load = chatSessionsApi.getChatSessionMessages;
    // This service stores an answer before it sends the answer. Other services do this afterwards.
    const loading = vi.spyOn(chatSessionsApi, 'getChatSessionMessages');
    // Leaves the answer out of the first response only, as if the service had not stored it yet.
    // `load` was taken before the spy was set, so the mock does not call itself.
    if (when === 'during')
      loading.mockImplementationOnce(async (...request) => {
        const page = await load(...request);
        return { ...page, items: page.items.slice(0, -1) };
      });
    await reloaded.getState().openThread(threadId!);
    loading.mockRestore();
    const again = () => activeThread(reloaded.getState());
    expect(again().draft.text).toBe(next);
    // Without a stored answer, the new page has to take up the running turn. With a stored one, it
    // has nothing to wait for.
    expect(isAnswering(again())).toBe(when === 'during');
    await service.release();
    await asked;
    await expect.poll(() => isAnswering(again())).toBe(false);
    expect(again().messages.map(({ text }) => text)).toEqual(await kept());
    // Two questions and two answers: the reloaded page has not asked again.
    expect(await kept()).toHaveLength(4);
  },
);

test('does not ask a first question twice if the user sends it again after a reload', async () => {
  // The service has recorded the first request but does not respond. The first page thus cannot
  // learn the id of the new thread, and neither can the reloaded one.
  await service.hold(stream);
  write(question);
  const first = store().ask(question, thread().key, draft());
  await expect.poll(() => sent(stream)).toHaveLength(1);
  const { useChatStore: reloaded } = await loadAgain();
  const { ask, activeKey, restoreText } = reloaded.getState();
  restoreText(activeKey);
  const restored = activeThread(reloaded.getState()).draft;
  expect(restored.text).toBe(question);
  // Passes the restored draft along, as the first page did with its own. Both requests must lead
  // to the same thread with a single question.
  const second = ask(restored.text, activeKey, restored);
  await service.release();
  await Promise.all([first, second]);
  expect(activeThread(reloaded.getState()).threadId).toBe(thread().threadId);
  expect((await kept()).filter((text) => text === question)).toHaveLength(1);
  expect(await restoredDraft()).toBe('');
});

test.each([
  ['is about something else than before', 2, 0],
  ['was interrupted 11 minutes ago', 1, 11],
])('asks a question again after a reload if it %s', async (_, momentId, minutes) => {
  // Both requests fail, one from each page, so the first turn is left unfinished in the storage.
  await service.script(stream, { status: 500 }, 2);
  const about = (moment_id: number) => ({
    display_text: question,
    content: [
      { type: 'text' as const, text: question },
      { type: 'moment' as const, moment_id },
    ],
  });
  await store().ask(about(1));
  const { useChatStore: reloaded } = await loadAgain();
  // Moves only the clock, 11 × 60,000 ms ahead in the second case; timers stay real, so that
  // requests can finish. The first case leaves the time as it is and asks about moment 2 instead
  // of 1.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + minutes * 60_000 });
  onTestFinished(() => void vi.useRealTimers());
  await reloaded.getState().ask(about(momentId));
  const [first, second] = await sent(stream);
  expect(second!.idempotency.key).not.toBe(first!.idempotency.key);
});

test('shows the first threads while the rest is loading, and does not bring back a thread that is deleted then', async () => {
  // Reads the real list before the function is replaced. The mock builds its two pages from it.
  const { items } = await chatSessionsApi.listChatSessions('', undefined, true);
  let readOn = () => {};
  const later = new Promise<void>((resolve) => (readOn = resolve));
  const list = vi.spyOn(chatSessionsApi, 'listChatSessions').mockImplementation(async (token) => {
    if (!token) return { items: items.slice(0, 2), next_page_token: 'rest' };
    await later;
    // If the list changes between two requests, both pages can contain the same thread.
    return { items: items.slice(1), next_page_token: '' };
  });
  const { useChatStore: reloaded } = await loadAgain();
  // Leaves out threads without an id, such as the new one that the store starts with.
  const shown = () => reloaded.getState().threads.flatMap(({ threadId }) => threadId ?? []);
  const loading = reloaded.getState().loadThreads();
  const ids = items.map(({ session_id }) => session_id);
  await expect.poll(shown).toEqual(ids.slice(0, 2));
  expect(reloaded.getState().threadsReady).toBe(true);
  const [first] = reloaded.getState().threads.filter(({ threadId }) => threadId === ids[0]);
  await reloaded.getState().deleteThread(first!.key);
  readOn();
  await loading;
  // Threads 0 and 1 came first, then 0 was deleted, and the second page brings everything from 1
  // on. The result must contain thread 1 once and thread 0 not at all.
  expect(shown()).toEqual(ids.slice(1));
  list.mockRestore();
});

test('turns a thread that was deleted elsewhere into a new one with the same draft', async () => {
  // This draft belongs to a different new thread and must not be mixed into the one below.
  write('For another thread');
  store().beginThread(undefined, '', () => false);
  await store().ask(question);
  const { key, threadId } = thread();
  await chatSessionsApi.deleteChatSession(threadId!);
  await store().ask('And neap?');
  // The failed question alone does not yet turn the thread into a new one. This happens when
  // `loadThreads` finds that it is gone.
  expect(thread()).toMatchObject({ threadId, turn: { state: 'failed' } });
  write('And the');
  await store().loadThreads();
  expect(thread()).toMatchObject({
    key,
    messages: [],
    failure: { message: expect.any(String) as string },
  });
  expect(thread().threadId).toBeUndefined();
  // The failed question comes first, then a blank line and the text that the user has typed since,
  // so neither is lost.
  expect(draft().text).toBe('And neap?\n\nAnd the');
  store().beginThread();
  // The thread is now new and empty for the service, so `beginThread` uses it again instead of
  // adding another.
  expect(thread().key).toBe(key);
});

test('keeps the execution mode while a question is being prepared in another thread', async () => {
  const { executionMode } = store();
  // A controller marks the thread as at work before any request is sent. `setExecutionMode` checks
  // this for all threads, not only for the active one.
  store().setPreparing(thread().key, new AbortController());
  store().beginThread();
  store().setExecutionMode('chat');
  expect(store().executionMode).toBe(executionMode);
});

test('stores the execution mode for each user', async () => {
  store().setExecutionMode('ask');
  resetSession();
  storeTokens(await service.signIn('maud@example.com'));
  // `resetSession` has dropped the mode in memory, so `executionModeOf` reads the storage. Nothing
  // is stored for this user, and the fallback is `auto`.
  expect(executionModeOf(store())).toBe('auto');
  store().setExecutionMode('chat');
  resetSession();
  storeTokens(await service.signIn());
  // The first user gets `ask` back; the `chat` of the other user must not have replaced it.
  expect(executionModeOf(store())).toBe('ask');
});

test('opens a new thread even while the first question of the current one is being prepared', () => {
  const { key } = thread();
  // The thread has no messages yet, but its question is on the way. It must not be taken for an
  // unused thread and shown again as the new one.
  store().setPreparing(key, new AbortController());
  store().beginThread();
  expect(thread().key).not.toBe(key);
});

test('refreshes a thread even if the service does not find its proposals', async () => {
  await store().ask(question);
  const { key, threadId } = thread();
  store().beginThread();
  store().showThread(key);
  // Asks past the store, so only a refresh can bring this question into it.
  await chatTurnsApi.chatWithProfileStream({
    input: toChatInput('And neap?'),
    sessionId: threadId,
  });
  // For the messages, a 404 would mean that the thread is gone. For the proposals alone, it must
  // not remove the thread or show an error.
  await service.script(`GET /profile/chat/sessions/${threadId}/proposals`, { status: 404 });
  await store().refreshThread(key);
  expect(thread()).toMatchObject({ threadId, failure: undefined });
  // Index 2 follows the first question and its answer.
  expect(said()[2]).toBe('And neap?');
});

test('shows new messages and the new title when a thread is opened again', async () => {
  await store().ask(question);
  const { key, threadId } = thread();
  store().beginThread();
  await chatTurnsApi.chatWithProfileStream({
    input: toChatInput('And neap?'),
    sessionId: threadId,
  });
  await chatSessionsApi.renameChatSession(threadId!, 'The sea');
  // Shows the known thread at once with its old messages and then refreshes it, hence the polling
  // below.
  store().showThread(key);
  await expect.poll(() => said()[2]).toBe('And neap?');
  expect(thread().title).toBe('The sea');
  expect(said()).toEqual(await kept());
});

test('keeps the messages as they are if a refresh brings nothing new', async () => {
  await store().ask(question);
  const { key, messages } = thread();
  await store().refreshThread(key);
  // Compares identity, not content: with the same array, components that depend on the messages
  // need not be drawn again.
  expect(thread().messages).toBe(messages);
});

test('loads an unknown thread only once when it is opened', async () => {
  await store().ask(question);
  const { threadId } = thread();
  // Empties the store, so it no longer knows the thread and has to load it by its id.
  resetSession();
  storeTokens(await service.signIn());
  expect(await store().openThread(threadId!)).toBe(true);
  expect(said()).toEqual(await kept());
  const messages = `GET /profile/chat/sessions/${threadId}/messages`;
  // The second request comes from `kept` in this test.
  expect(await sent(messages)).toHaveLength(2);
});

test('asks a question again after the user has connected the missing service', async () => {
  await store().ask('Send to the group: the lathe arrives on Friday');
  expect(thread()).toMatchObject({ failure: { remedy: 'connect' } });
  expect(thread().failure!.message).toContain('isn’t connected');
  // The new copy stands for the page to which the user returns after connecting the service.
  // Opening the thread is enough; the question is sent again without a click.
  const { useChatStore: reloaded } = await loadAgain();
  await reloaded.getState().openThread(thread().threadId!);
  await expect.poll(() => sent(stream)).toHaveLength(2);
  // With the same key, the service would repeat its error response.
  const [refused, again] = await sent(stream);
  expect(again!.idempotency.key).not.toBe(refused!.idempotency.key);
  await expect.poll(() => isAnswering(activeThread(reloaded.getState()))).toBe(false);
});

test('keeps a thread that begins while the list of threads is loading', async () => {
  // Holds only the list. The thread that begins meanwhile is stored by the service, so the
  // response can contain it, and the store must recognize it as its own.
  await service.hold('GET /profile/chat/sessions');
  const reading = store().loadThreads();
  await service.holdProcessing();
  const turn = store().ask(question);
  await untilAnswerBegins();
  const { key } = thread();
  store().cancelChat();
  await turn;
  await service.release();
  await reading;
  expect(thread()).toMatchObject({ key, turn: { state: 'stopped' } });
  await store().loadThreads();
  // The second list surely contains the thread. Its key and stopped turn must survive, and there
  // must be one entry for its id.
  expect(thread()).toMatchObject({ key, turn: { state: 'stopped' } });
  const sameThread = ({ threadId }: ChatThread) => threadId === thread().threadId;
  expect(store().threads.filter(sameThread)).toHaveLength(1);
});

test('loads the list of threads again after a failure', async () => {
  await service.script('GET /profile/chat/sessions', { status: 400 });
  await store().loadThreads();
  expect(store().threadsError).toBeDefined();
  // The script covers one request, so this attempt succeeds and must also clear the error.
  await store().loadThreads();
  expect(store().threadsError).toBeUndefined();
  expect(store().threads.length).toBeGreaterThan(5);
});

test('keeps a title and an archived state that the user changes while the list is loading', async () => {
  await store().loadThreads();
  const {
    key,
    threadId: sessionId,
    title,
  } = store().threads.findLast((thread) => !isTides(thread) && !thread.archived)!;
  // The prepared response has the old title and no archived state, like a list that was read
  // before the changes.
  const body = { sessions: [{ sessionId, title }] };
  await service.script('GET /profile/chat/sessions', { held: true, status: 200, body });
  const reading = store().loadThreads();
  await store().renameThread(key, 'The sea');
  await store().setThreadArchived(key, true);
  await service.release();
  await reading;
  const isSame = (thread: ChatThread) => thread.key === key;
  // What the user has changed since the request began takes precedence over the older response.
  expect(store().threads.find(isSame)).toMatchObject({ title: 'The sea', archived: true });
});

test('does not bring back a thread that is deleted while the threads of a project are loading', async () => {
  await store().ask(question);
  const { key, threadId: sessionId, title } = thread();
  // The response still names the deleted thread, because it is fixed before the deletion. The
  // store has to remember the deletion until the response has arrived.
  const body = { sessions: [{ sessionId, title }] };
  await service.script('GET /profile/chat/sessions', { held: true, status: 200, body });
  const reading = store().loadProjectThreads('p1');
  await store().deleteThread(key);
  await service.release();
  await reading;
  expect(store().threads.map(({ threadId }) => threadId)).not.toContain(sessionId);
});

test('keeps an empty thread and its draft in its project', () => {
  const { key } = thread();
  // The empty thread from before belongs to no project, so it cannot be reused here. Each place
  // has its own empty thread, to which `beginThread` returns.
  store().beginThread('p1');
  const inProject = thread();
  expect(inProject.projectId).toBe('p1');
  expect(inProject.key).not.toBe(key);
  store().beginThread();
  expect(thread()).toMatchObject({ key, projectId: undefined });
  store().beginThread('p1');
  expect(thread().key).toBe(inProject.key);
});

test('shows a question that is asked while the history is loading below the older messages', async () => {
  await store().loadThreads();
  const { key } = store().threads.find(isTides)!;
  // The thread has older messages on the service, but the store knows only its title when the
  // question is asked.
  await service.hold('GET /profile/chat/sessions/*/messages');
  store().showThread(key);
  const turn = store().ask('When are the tides highest?');
  await untilAnswerBegins();
  await service.release();
  await turn;
  await expect.poll(() => thread().historyLoaded).toBe(true);
  // The comparison includes the order: the older messages have to be put above the question that
  // was already shown.
  expect(said()).toEqual(await kept());
});

test('keeps the error of a failed question if the history cannot be loaded', async () => {
  const history = 'GET /profile/chat/sessions/*/messages';
  await store().loadThreads();
  const { key } = store().threads.find(isTides)!;
  // Lets both attempts to load the history fail, the one now and the one after the question.
  await service.script(history, { status: 400 }, 2);
  store().showThread(key);
  await expect.poll(() => thread().historyError).toBeDefined();
  await service.script(stream, { status: 400 });
  await store().ask(question);
  const { failure } = thread();
  store().showThread(key);
  await expect.poll(() => thread().historyError).toBeDefined();
  expect(failure).toBeDefined();
  // The errors of the history and of the question are separate. The second failed load must leave
  // the very same failure object in place, or the user could no longer retry the question.
  expect(thread().failure).toBe(failure);
});

test('shows a repeated question twice if it is asked while the history is loading', async () => {
  await store().ask('Continue');
  const { threadId } = thread();
  resetSession();
  storeTokens(await service.signIn());
  await store().loadThreads();
  await service.hold('GET /profile/chat/sessions/*/messages');
  store().showThread(store().threads.find((each) => each.threadId === threadId)!.key);
  // The second “Continue” is refused, so the service stores only the first one.
  await service.script(stream, { status: 400 });
  await store().ask('Continue');
  await service.release();
  await expect.poll(() => thread().historyLoaded).toBe(true);
  // One comes from the history and one from the failed question. Equal text alone must not make
  // the store take them for the same message.
  expect(said().filter((text) => text === 'Continue')).toHaveLength(2);
});

test('shows a question about a recording and a document once if it is asked while the history is loading', async () => {
  const { moments } = await momentsApi.listMoments();
  const { id, title } = moments.find((moment) => moment.title.startsWith('Evening class'))!;
  const document = { id: 'plan', title: 'Plan' };
  // Prepares the question like the composer does, because the document and the recording add parts
  // to what is sent. The stored message then has to be matched with the shown one despite these
  // parts.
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
  await untilAnswerBegins();
  await service.release();
  await turn;
  await expect.poll(() => thread().historyLoaded).toBe(true);
  expect(said().filter((text) => text === asked.display_text)).toHaveLength(1);
});

test('does not switch to a thread that finishes loading after the user has opened another one', async () => {
  await store().ask(question);
  const asked = thread().threadId!;
  resetSession();
  storeTokens(await service.signIn());
  await service.hold('GET /profile/chat/sessions/*/messages');
  const leaving = new AbortController();
  const opening = store().openThread(asked, leaving.signal);
  await store().loadThreads();
  store().showThread(store().threads.find(isTides)!.key);
  // Stands for leaving the page while the thread loads. The load still finishes and returns true,
  // but it must not take the user away from the thread chosen since.
  leaving.abort();
  await service.release();
  expect(await opening).toBe(true);
  expect(isTides(thread())).toBe(true);
  // Without an aborted signal, opening does switch to the thread.
  expect(await store().openThread(asked)).toBe(true);
  expect(said()[0]).toBe(question);
});

test('runs an approved proposal, and keeps the error if the approval fails', async () => {
  await store().ask('Remind me to water the plants');
  const [proposal] = thread().proposals;
  const resolution = 'POST /profile/chat/proposals/*:resolve';
  // Only the first approval fails. It adds no message, so the question and the answer remain the
  // only two, and the same proposal can be approved again.
  await service.script(resolution, { status: 500 });
  await store().resolveProposal(proposal!.proposal_id, 'approve', proposal!.arguments);
  expect(thread()).toMatchObject({ proposalError: { proposalId: proposal!.proposal_id } });
  expect(thread().messages).toHaveLength(2);

  await store().resolveProposal(proposal!.proposal_id, 'approve', proposal!.arguments);
  expect(thread()).toMatchObject({ turn: undefined, proposalError: undefined });
  expect(thread().proposals).toMatchObject([{ status: 'executed' }]);
  // The result of the approved action appears in the last message, with the tool call marked as
  // succeeded.
  expect(answer()).toMatchObject({ text: 'Done.', toolCalls: [{ status: 'succeeded' }] });
});

test('still offers to continue a stopped answer after an older proposal was approved', async () => {
  await store().ask('Remind me to water the plants');
  const [proposal] = thread().proposals;
  await stopSlowly();
  await service.release();
  await expect.poll(() => thread().stopping).toBeUndefined();
  const { turn } = thread();
  expect(turn).toMatchObject({ state: 'stopped' });
  await store().resolveProposal(proposal!.proposal_id, 'approve', proposal!.arguments);
  expect(thread().proposals).toMatchObject([{ status: 'executed' }]);
  // Approving the older proposal must not end or replace the stopped turn, since “Continue”
  // depends on it. `toBe` checks that it is the same object.
  expect(thread().turn).toBe(turn);
});

test('returns a failed question to the field when another one is asked', async () => {
  // Uses the composer's sending without a page. `show` and `report` each return a function, so the
  // stubs do, too.
  const { submit } = createSending(
    { kind: 'thread' },
    { show: () => () => {}, report: () => () => {}, t },
  );
  await service.script(stream, { status: 400 });
  write('And neap?');
  await submit('And neap?');
  // The question has left the field although it failed, because the thread shows it with its
  // error.
  expect([thread().turn?.state, draft().text]).toEqual(['failed', '']);
  write(question);
  await submit(question);
  expect(await kept()).not.toContain('And neap?');
  // The next question takes the place of the failed one in the thread. The field is empty after
  // sending, so the failed text returns there instead of being lost.
  expect(draft().text).toBe('And neap?');
  await submit('And neap?');
  expect(draft().text).toBe('');
});

test('returns no suggested question to the field', async () => {
  const { submit } = createSending(
    { kind: 'thread' },
    { show: () => () => {}, report: () => () => {}, t },
  );
  await service.script(stream, { status: 400 });
  // The user has not typed this question but chosen it by its id. Putting it into the field later
  // would leave text there that the user never wrote.
  await submit('And neap?', { starterId: 'neap' });
  expect(thread().turn?.state).toBe('failed');
  write(question);
  await submit(question);
  expect(draft().text).toBe('');
});

test('keeps a question in the field if another one is asked while it is being prepared', async () => {
  const { submit } = createSending(
    { kind: 'thread' },
    { show: () => () => {}, report: () => () => {}, t },
  );
  write(question);
  await service.holdProcessing();
  const sending = submit(question);
  // Overtakes the submitted question, which is still being prepared. Only one turn can run in the
  // thread, so the submitted one gives way and its text stays.
  const other = store().ask('What does the electrician do?');
  await sending;
  expect(draft().text).toBe(question);
  await service.release();
  await other;
});

test('keeps a question in the field if the user stops it while it waits for an earlier stop request', async () => {
  const { submit, stop } = createSending(
    { kind: 'thread' },
    { show: () => () => {}, report: () => () => {}, t },
  );
  await service.holdProcessing();
  const first = store().ask(question);
  await untilAnswerBegins();
  await service.hold(stopping);
  stop();
  await first;
  write('And neap?');
  const second = submit('And neap?');
  // This is the request for the first answer. It is still held, so the second question is waiting
  // when `stop` is called again.
  await expect.poll(() => sent(stopping)).toHaveLength(1);
  stop();
  await second;
  expect(draft().text).toBe('And neap?');
  await service.release();
  // The stop has ended only that attempt. The same text can be sent as soon as the service has
  // confirmed the earlier stop.
  await submit('And neap?');
  expect(await kept()).toContain('And neap?');
});

test('keeps a question in the field if the title of its document makes it too long', async () => {
  const show = vi.fn(() => () => {});
  const document = { id: 'd1', title: 'Minutes' };
  const { submit } = createSending({ kind: 'thread' }, { show, report: () => () => {}, t });
  store().changeDraft(thread().key, { document });
  // The 2,990 characters alone are within the limit of 3,000 that the message names. The title
  // “Minutes” adds 7, which makes 2,997, and the words around it exceed the rest.
  const long = 'a'.repeat(2990);
  write(long);
  await submit(long);
  // The problem is a hint for the user, not an error, so it goes to `show` with the kind `info`.
  expect(show).toHaveBeenCalledWith(expect.stringContaining('3000'), 'info');
  expect(draft().text).toBe(long);
  write('');
});

test('reports no error if the thread is deleted while its question is being prepared', async () => {
  const report = vi.fn(() => () => {});
  const { submit } = createSending({ kind: 'thread' }, { show: () => () => {}, report, t });
  // No moment has the id 404, so reading it fails during preparation. By then, the thread is gone,
  // and there is nothing left to which the error could refer.
  const sending = submit(question, { moments: [{ id: 404, title: 'Not there' }] });
  await store().deleteThread(thread().key);
  await sending;
  expect(report).not.toHaveBeenCalled();
});

test('removes all messages when the user signs out', async () => {
  const turn = store().ask(question);
  await untilAnswerBegins();
  // Ends the session in the middle of the answer. The turn must settle without an error, and words
  // that arrive late must not enter the emptied store.
  resetSession();
  await turn;
  expect(thread()).toMatchObject({ messages: [], title: '' });
  expect(thread().turn).toBeUndefined();
});
