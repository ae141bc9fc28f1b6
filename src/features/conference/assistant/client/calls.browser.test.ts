/*
 * Checks `streamConferenceChat` and `getConferenceChatHistory` against a test service. A test
 * queues responses with `service.script`, sends a question through `ask`, and then looks at the
 * result, at the bodies that `questions` collects, or at the stored chat that `roles` reads. The
 * tests share the session id that `beforeAll` loads, and the service is reset before each of them.
 */
import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { service } from '#base/testing/service.ts';
import { conferenceApi } from '#models/conferences/api.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { resetSession } from '#transport/session/generation.ts';
import { lastingToken } from '#transport/session/refreshTokens.ts';
import { clearTokens } from '#transport/session/tokens.ts';
import { getConferenceChatHistory, streamConferenceChat } from './calls.ts';

const slug = 'sharing-streets';
let session_id: number;
/**
 * `requestChat` puts the base address, slug and session id before `/chat:stream`, so the wildcard
 * covers them.
 */
const stream = 'POST */chat:stream';

beforeAll(async () => {
  const { sessions } = await conferenceApi.getConference(slug);
  session_id = sessions[0]!.session_id;
});
beforeEach(() => service.reset());

const ask = (
  onDelta: (text: string) => void = () => {},
  signal?: AbortSignal,
  message = 'Who lost a lock?',
) => streamConferenceChat({ slug, session_id, message }, onDelta, signal);

const questions = async () =>
  (await service.requests())
    .filter(({ call }) => call.includes('/chat:stream'))
    .map(({ body }) => body as Record<string, unknown>);

/** Returns the role of each message in the chat history. */
const roles = async () =>
  (await getConferenceChatHistory(slug, session_id)).messages.map(({ role }) => role);

/**
 * The text is the sequence number, so the words heard tell which events got through.
 */
const delta = (sequence: number, conversationId = 'a') => ({
  conversationId,
  sequence,
  delta: { text: String(sequence) },
});

test('continues an answer after a lost connection, without repeating words', async () => {
  // The chat may already hold messages, so the roles are compared with those from before the
  // question.
  const earlier = await roles();
  await service.script(stream, { cutAfter: 3 });
  let heard = '';
  const { text, sources, conversation_id } = await ask((words) => (heard += words));
  // Words delivered again after the reconnect would make `heard` longer than `text`.
  expect(text).toBe(heard);
  expect(sources).toContainEqual(
    expect.objectContaining({ kind: 'transcript', speaker: 'Agnes Thorne' }),
  );
  const [first, second] = await questions();
  // The second request resumes after event 3 with the same idempotency key, so it asks for the
  // rest of the same answer.
  expect(second).toMatchObject({
    afterSequence: 3,
    conversationId: conversation_id,
    idempotency: first!.idempotency,
  });
  expect(await roles()).toEqual([...earlier, 'user', 'assistant']);
});

test('skips repeated events, and requests missing events again', async () => {
  // The second event 2 is dropped. Event 4 reveals that 3 is missing, so it isn't passed on, and
  // the client asks again for what follows 2.
  await service.script(stream, { events: [delta(1), delta(2), delta(2), delta(4)] });
  await service.script(stream, {
    events: [{ conversationId: 'a', sequence: 3, completed: { text: '123' } }],
  });
  const onDelta = vi.fn<(text: string) => void>();
  expect(await ask(onDelta)).toMatchObject({ text: '123', sources: [] });
  // The completed text '123' appears in the result but isn't sent through `onDelta`.
  expect(onDelta.mock.calls).toEqual([['1'], ['2']]);
  expect((await questions())[1]).toMatchObject({ afterSequence: 2, conversationId: 'a' });
});

test.each([
  [{ events: [delta(1), delta(2, 'b')] }, { message: '会议助手会话标识发生变化' }],
  [
    { events: [{ sequence: 1, failed: { error: { code: 'BUSY', retry: { retryable: true } } } }] },
    { message: '会议助手暂时无法回答', code: 'BUSY', retryable: true },
  ],
  [{ events: [{ sequence: 1 }] }, { message: '会议助手返回了未知事件', retryable: false }],
  [
    { status: 409, body: { code: 'CONFERENCE_CHAT_CLOSED', message: 'Closed' } },
    { message: 'Closed', code: 'CONFERENCE_CHAT_CLOSED', response: { status: 409 } },
  ],
  [
    { status: 500, body: [] },
    { message: '会议助手请求失败（500）', code: '' },
  ],
])('fails at once after the response %j', async (answer, failure) => {
  await service.script(stream, answer);
  await expect(ask()).rejects.toMatchObject({ name: 'ConferenceChatError', ...failure });
  // A single request shows that none of these failures counts as a lost connection.
  expect(await questions()).toHaveLength(1);
});

test('stops waiting for a cancelled answer, and never sends a question that is too long', async () => {
  await service.script(stream, { events: [delta(1)] }, 9);
  const control = new AbortController();
  // Aborts from within the first delta, while the answer is still being read.
  const answer = ask(() => control.abort(), control.signal);
  await expect(answer).rejects.toMatchObject({ name: 'AbortError' });
  // Forgets the cancelled request, so the last check counts only what the long question sends.
  await service.reset();
  await expect(ask(undefined, undefined, 'a'.repeat(3001))).rejects.toThrow('3000');
  expect(await questions()).toHaveLength(0);
});

test("hides a user's chat after they sign out, even if the service isn't notified", async () => {
  const sam = { email: 'sam@example.com', password: 'sample-pass-1' };
  await useAuthStore.getState().signIn(sam);
  await ask();
  expect(await roles()).toContain('user');
  clearTokens();
  resetSession();
  expect(await roles()).toEqual([]);

  // The user signs in again in another window. This page still belongs to a guest, so it must not show the user's chat.
  lastingToken.write((await service.signIn()).refresh_token);
  // Runs even if the check below fails, so the token doesn't reach other tests.
  onTestFinished(() => lastingToken.remove());
  expect(await roles()).toEqual([]);
});
