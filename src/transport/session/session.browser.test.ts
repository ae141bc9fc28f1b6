/*
 * Runs the session code in a real browser against a test service whose answers can be scripted,
 * held back and released. A test usually stores tokens, starts a request or a refresh, changes
 * something while it is under way, and then checks which requests the service has received and
 * which app callbacks were called. Other windows are imitated in the same page by a second
 * broadcast channel, by locks, and by direct writes to local or session storage. All tests share
 * this page and its module state, so the storage and the service are reset before each one.
 */
import { service } from '#base/testing/service.ts';
import { impersonate } from '#base/testing/impersonate.ts';
import { holdLock } from '#base/locks.ts';
import { t } from '#i18n/texts.ts';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import type { Fault } from '../../../service/faultInjector.ts';
import { apiClient } from '#transport/calls/clients.ts';
import { resetSession } from './generation.ts';
import { registerAppCallbacks } from '#transport/appCallbacks.ts';
import { isImpersonating } from './impersonation.ts';
import { refreshAccessToken } from './refresh.ts';
import {
  clearTokens,
  forgetTokens,
  getAccessToken,
  getRefreshToken,
  storeTokens,
} from './tokens.ts';
import { joinOtherWindows, lastingToken, windowToken, windowUser } from './refreshTokens.ts';
import { lastTraceId } from '#transport/failures/traceRing.ts';

/**
 * By default the mocks return nothing. For `untilRecordingEnds` this means that no recording is
 * running, so a test that needs one must supply a promise.
 */
const signOutToLogin = vi.fn<() => void>();
const reloadAfterSession = vi.fn<() => void>();
const untilRecordingEnds = vi.fn<() => Promise<void> | undefined>();
registerAppCallbacks({ signOutToLogin, reloadAfterSession, untilRecordingEnds });

/** Signs the user in with an access token that has already expired. */
async function signInWithOldToken(): Promise<void> {
  // Only the access token is replaced. The refresh token comes from the service, so the first
  // request gets a 401 and the refresh after it can succeed.
  storeTokens({ ...(await service.signIn()), access_token: 'run.out.long-ago' });
}

/**
 * `call` is the method and the path, such as `GET /users/me`. The order of the requests is kept,
 * so tests can tell a first attempt from a second.
 */
const asked = async (call: string) =>
  (await service.requests()).filter((request) => request.call === call);

const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

/** Opens the channel on which windows exchange the token of a user who doesn't stay signed in. */
function openOtherWindow(): BroadcastChannel {
  // A channel never delivers a message to the object that posted it, but it does to other objects
  // of the same name, even in the same page. The name must equal `key` in `refreshTokens.ts`.
  const other = new BroadcastChannel('vorlane.refresh_token');
  onTestFinished(() => other.close());
  return other;
}

const readUser = () => apiClient.get<{ username: string }>('/users/me');

// This doesn't reset `receivedToken` in `refreshTokens.ts`, which lives as long as the page. A
// token that is meant to come from an earlier page therefore needs a text that no test has passed
// to `windowToken.write`.
beforeEach(async () => {
  vi.clearAllMocks();
  clearTokens();
  localStorage.clear();
  sessionStorage.clear();
  await service.reset();
});

test('simultaneous requests with an expired token share one refresh, and all succeed', async () => {
  await signInWithOldToken();
  const answers = await Promise.all([readUser(), readUser(), readUser()]);
  expect(answers.map(({ status }) => status)).toEqual([200, 200, 200]);
  expect(await asked('POST /auth/refresh')).toHaveLength(1);
  // Three refused requests and three repeated ones.
  expect(await asked('GET /users/me')).toHaveLength(6);
});

test("a 401 that arrives after a refresh doesn't cause another refresh", async () => {
  await signInWithOldToken();
  // One request is refused at once because of its old token and starts the refresh. The other 401
  // comes 300 ms later, when `getAccessToken` already differs from the token that was sent, so the
  // request is only repeated.
  await service.script('GET /users/me', { status: 401, delayMs: 300 });
  await Promise.all([readUser(), readUser()]);
  expect(await asked('POST /auth/refresh')).toHaveLength(1);
});

test('repeats a request unchanged after a refresh', async () => {
  await signInWithOldToken();
  await service.script('POST /notes', { status: 401 });
  await service.script('POST /notes', { status: 200, body: {} });
  await apiClient.post('/notes', { title: 'new' }, { query: { page: 2 } });
  const [first, second] = await asked('POST /notes');
  expect(second).toEqual(first);
  // Two requests that had both lost their body or query would also be equal, so the content is
  // checked as well. The number 2 arrives as text, because a query has no other type.
  expect(second).toMatchObject({ body: { title: 'new' }, query: { page: '2' } });
});

test('a refused refresh signs the user out once, without a retry', async () => {
  storeTokens({ access_token: 'old', refresh_token: 'forged', expires_in: 60 });
  // Changes the session during the sign-out. A request whose 401 is handled after that fails the
  // session check in `send`, and so can't start a refresh of its own.
  signOutToLogin.mockImplementationOnce(resetSession);
  const answers = await Promise.allSettled([readUser(), readUser()]);
  expect(answers.map(({ status }) => status)).toEqual(['rejected', 'rejected']);
  expect(signOutToLogin).toHaveBeenCalledOnce();
  expect(await asked('POST /auth/refresh')).toHaveLength(1);
});

test('a refused session ends only after the running recording has ended', async () => {
  storeTokens({ access_token: 'old', refresh_token: 'forged', expires_in: 60 });
  let endRecording = () => {};
  untilRecordingEnds.mockReturnValueOnce(new Promise((resolve) => (endRecording = resolve)));
  // The caller gets its error while the recording is still running. Only the sign-out waits.
  await expect(readUser()).rejects.toMatchObject({ response: { status: 401 } });
  expect(signOutToLogin).not.toHaveBeenCalled();
  endRecording();
  await expect.poll(() => signOutToLogin.mock.calls).toEqual([[t('errors.sessionExpired')]]);
});

test('tries to refresh three times after temporary errors, and keeps the session', async () => {
  await signInWithOldToken();
  const token = getRefreshToken();
  await service.script('POST /auth/refresh', { status: 503 }, 3);
  const begun = performance.now();
  await expect(readUser()).rejects.toMatchObject({ response: { status: 503 } });
  // The lower bound shows that the attempts are spread over time and not sent in one burst.
  expect(performance.now() - begun).toBeGreaterThan(1600);
  expect(await asked('POST /auth/refresh')).toHaveLength(3);
  expect(getRefreshToken()).toBe(token);
  expect(signOutToLogin).not.toHaveBeenCalled();
});

test('a window whose token was used by another window continues with the newer token', async () => {
  await signInWithOldToken();
  const { refresh_token: newer } = await service.signIn();
  // The answer is held until `release`, so that the newer token can be stored while the refresh is
  // under way. If it were stored before the request is sent, it would simply be the token that is
  // sent, and no refusal would have to be handled.
  await service.script('POST /auth/refresh', { status: 401, held: true });
  const refreshed = refreshAccessToken();
  await expect.poll(() => asked('POST /auth/refresh')).toHaveLength(1);
  localStorage.setItem('vorlane.refresh_token', newer);
  await service.release();
  await expect(refreshed).resolves.toBeTruthy();
  expect(signOutToLogin).not.toHaveBeenCalled();
});

test('a refresh waits for that of another window, and uses the new token', async () => {
  await signInWithOldToken();
  const { refresh_token: newer } = await service.signIn();
  let refreshed: Promise<string> | undefined;
  // Locks also exclude each other within one page, so the test can play the other window. It must
  // not await `refreshed` in this callback: the lock is released only when the callback ends, and
  // both would wait for ever.
  await navigator.locks.request('vorlane.refresh', async () => {
    refreshed = refreshAccessToken();
    // Gives a refresh that ignores the lock enough time to send the outdated token, which the
    // check of the requests below would reveal.
    await pause(50);
    localStorage.setItem('vorlane.refresh_token', newer);
  });
  await refreshed;
  const [request, ...more] = await asked('POST /auth/refresh');
  expect(request?.body).toEqual({ refresh_token: newer });
  expect(more).toEqual([]);
});

test('takes the lock away from a suspended window, so that later refreshes need not wait', async () => {
  await signInWithOldToken();
  // The promise never settles, so the lock is never given back. If the lock is taken away, the
  // outer promise rejects, and without `catch` this would count as an unhandled error.
  navigator.locks.request('vorlane.refresh', () => new Promise(() => {})).catch(() => {});
  const patience = new AbortController();
  // Lets the test end the wait itself. Only the next call of `timeout` gets this signal, so it
  // must be prepared before the refresh starts.
  vi.spyOn(AbortSignal, 'timeout').mockReturnValueOnce(patience.signal);
  const refreshed = refreshAccessToken();
  patience.abort();
  await expect(refreshed).resolves.toBeTruthy();
  // Runs without the prepared signal, and shows that the lock isn't stuck after it was taken over.
  await expect(refreshAccessToken()).resolves.toBeTruthy();
});

test('repeats a refresh with the newest token, which another window may have stored meanwhile', async () => {
  await signInWithOldToken();
  const { refresh_token: newer } = await service.signIn();
  await service.script('POST /auth/refresh', { status: 503, held: true });
  const refreshed = refreshAccessToken();
  await expect.poll(() => asked('POST /auth/refresh')).toHaveLength(1);
  localStorage.setItem('vorlane.refresh_token', newer);
  await service.release();
  await refreshed;
  // The first request carried the token from the sign-in. The second must read the storage again,
  // because the newer token was stored only after the first was sent.
  const [, second, ...more] = await asked('POST /auth/refresh');
  expect(second?.body).toEqual({ refresh_token: newer });
  expect(more).toEqual([]);
});

test('a duplicated window receives the token that the other window has renewed', async () => {
  const tokens = await service.signIn();
  storeTokens(tokens, false);
  // The listener in `refreshTokens.ts` compares `spent` with the window's own token and, as they
  // are equal, writes `next`. Messages arrive asynchronously, hence the poll.
  openOtherWindow().postMessage({ spent: tokens.refresh_token, next: 'renewed' });
  await expect.poll(getRefreshToken).toBe('renewed');
});

test('renews the token in a browser that refuses locks', async () => {
  await signInWithOldToken();
  const refused = new DOMException('The request was denied.', 'SecurityError');
  vi.spyOn(navigator.locks, 'request').mockRejectedValueOnce(refused);
  expect(await readUser()).toMatchObject({ status: 200 });
});

test('on a full device, the used token is removed and the window stores the new one', async () => {
  await signInWithOldToken();
  // The original must be taken before the spy replaces it. Otherwise the mock would call itself
  // without end.
  const { setItem } = Storage.prototype;
  const write = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(function (
    this: Storage,
    ...entry
  ) {
    // Only local storage is full. Session storage still works through the original function, and
    // `this` tells the two apart, which is why the mock can't be an arrow function.
    if (this === localStorage) throw new DOMException('', 'QuotaExceededError');
    setItem.apply(this, entry);
  });
  // `clearAllMocks` doesn't bring the original back, so without this line later tests couldn't
  // write to local storage either.
  onTestFinished(() => write.mockRestore());
  await refreshAccessToken();
  forgetTokens();
  await expect(refreshAccessToken()).resolves.toBeTruthy();
  const [first, second] = await asked('POST /auth/refresh');
  // A token works only once. Equal bodies would mean that the used token had stayed in storage and
  // was sent again.
  expect(second?.body).not.toEqual(first?.body);
});

test('ignores tokens that arrive after a sign-out', async () => {
  await signInWithOldToken();
  await service.hold('POST /auth/refresh');
  const refreshed = refreshAccessToken();
  await expect.poll(() => asked('POST /auth/refresh')).toHaveLength(1);
  clearTokens();
  resetSession();
  // Both must run together. The refresh can't settle before the release, and the expectation
  // should already be attached when it rejects.
  await Promise.all([
    expect(refreshed).rejects.toThrow(t('errors.sessionChanged')),
    service.release(),
  ]);
  expect(getAccessToken()).toBeUndefined();
});

test("a page starts anew if another user's token is stored, and then signs this user in", async () => {
  storeTokens(await service.signIn('sam@example.com'), true);
  lastingToken.write((await service.signIn('new@example.com')).refresh_token);
  await expect(refreshAccessToken()).rejects.toThrow(t('errors.sessionChanged'));
  expect(reloadAfterSession).toHaveBeenCalledOnce();
  expect(getAccessToken()).toBeUndefined();

  // `reloadAfterSession` is a mock, so the page isn't really loaded again. This call does what the
  // new page would do: it starts without an access token and uses the stored token of the other
  // user.
  await refreshAccessToken();
  expect(await readUser()).toMatchObject({ data: { username: 'New' } });
});

test("a page that records starts anew only after the recording, and keeps the other user's session", async () => {
  storeTokens(await service.signIn('sam@example.com'), true);
  const { refresh_token: used } = await service.signIn('new@example.com');
  lastingToken.write(used);
  await service.refuseSpentTokens();
  let endRecording = () => {};
  untilRecordingEnds.mockReturnValueOnce(new Promise((resolve) => (endRecording = resolve)));
  await expect(refreshAccessToken()).rejects.toThrow(t('errors.sessionChanged'));
  expect(getAccessToken()).toBeDefined();
  // The refresh has spent the other user's token before it noticed the change of user. Its
  // successor must be stored, or that user would be left with a token that the service refuses,
  // and the last refresh below would fail.
  expect(lastingToken.read()).not.toBe(used);
  expect(reloadAfterSession).not.toHaveBeenCalled();
  endRecording();
  await expect.poll(() => reloadAfterSession).toHaveBeenCalledOnce();
  await expect(refreshAccessToken()).resolves.toBeTruthy();
});

test('stores no new tokens if the user has signed out in another window during the refresh', async () => {
  lastingToken.write((await service.signIn()).refresh_token);
  await service.hold('POST /auth/refresh');
  const refreshed = refreshAccessToken();
  await expect.poll(() => asked('POST /auth/refresh')).toHaveLength(1);
  // Stands for the sign-out in the other window. The page still expects an answer to its refresh,
  // and must notice that the token it has sent is no longer stored.
  localStorage.clear();
  await Promise.all([
    expect(refreshed).rejects.toThrow(t('errors.sessionChanged')),
    service.release(),
  ]);
  expect(getRefreshToken()).toBeUndefined();
});

test("a refusal by the service's gateway ends the session", async () => {
  storeTokens(await service.signIn('sam@example.com'));
  // The body isn't in the service's own format, so the status alone has to end the session.
  await service.script('POST /auth/refresh', { status: 401, body: { message: 'Unauthorized' } });
  await expect(refreshAccessToken()).rejects.toMatchObject({ response: { status: 401 } });
  expect(signOutToLogin).toHaveBeenCalledOnce();
});

test("a refusal by a company's proxy doesn't end the session", async () => {
  storeTokens(await service.signIn('sam@example.com'));
  const blocked = { status: 403, body: { message: 'Blocked by your organization' } };
  // Scripted three times so that repeated attempts meet the same refusal. The last refresh of this
  // test then succeeds, because the token was kept.
  await service.script('POST /auth/refresh', blocked, 3);
  await expect(refreshAccessToken()).rejects.toMatchObject({ response: { status: 403 } });
  expect(signOutToLogin).not.toHaveBeenCalled();
  await refreshAccessToken();
});

test("a wrong password doesn't cause a refresh", async () => {
  await signInWithOldToken();
  const login = apiClient.post('/auth/login', { email: 'sam@example.com', password: 'wrong' });
  await expect(login).rejects.toMatchObject({ response: { status: 401 } });
  expect(await asked('POST /auth/refresh')).toEqual([]);
});

test('a 401 during an impersonation ends only the impersonation', async () => {
  await signInWithOldToken();
  // A borrowed token takes precedence over the user's own, so the request below is sent with it
  // and is refused.
  impersonate('ended');
  await expect(readUser()).rejects.toMatchObject({ response: { status: 401 } });
  expect(isImpersonating()).toBe(false);
  expect(reloadAfterSession).toHaveBeenCalledOnce();
  // The request isn't repeated with the user's own token, as the answer would then belong to a
  // different user than the one asked for.
  expect(await asked('GET /users/me')).toHaveLength(1);
  expect(await asked('POST /auth/refresh')).toEqual([]);
});

test('a request fails if the session changes before the response arrives', async () => {
  storeTokens(await service.signIn());
  await service.script('GET /users/me', { status: 500, delayMs: 100 });
  const before = lastTraceId();
  const call = readUser();
  resetSession();
  await expect(call).rejects.toThrow('Session changed');
  expect(await asked('GET /users/me')).toHaveLength(1);
  // `send` checks the session before it records a failure, so an error of the former session
  // leaves no trace id.
  expect(lastTraceId()).toBe(before);
});

test('a 403 fires an event about outdated permissions, and its trace id is stored', async () => {
  storeTokens(await service.signIn());
  const stale = vi.fn<() => void>();
  window.addEventListener('vorlane:permissions-stale', stale);
  await service.script('GET /admin/access/me', { status: 403 });
  // The spaces around the id show that it is trimmed before it is stored.
  await service.script('GET /users/me', { status: 403, body: { trace_id: ' a1 ' } });
  await expect(apiClient.get('/admin/access/me')).rejects.toThrow();
  expect(stale).not.toHaveBeenCalled();
  await expect(readUser()).rejects.toThrow();
  expect(stale).toHaveBeenCalledOnce();
  expect(lastTraceId()).toBe('a1');
});

// `/auth/config` is in the list of paths that are never refreshed, so each result depends on the
// fault alone. Only the last row sets a timeout, because a held answer would never arrive.
test.each<[string, Fault, code: string, message: string, timeout?: number]>([
  ['a 404', { status: 404 }, 'ERR_BAD_REQUEST', 'Request failed with status code 404'],
  ['a server error', { status: 502 }, 'ERR_BAD_RESPONSE', 'Request failed with status code 502'],
  ['a lost connection', { drop: 'request' }, 'ERR_NETWORK', 'Network Error'],
  ['a timeout', { held: true }, 'ECONNABORTED', 'timeout of 200ms exceeded', 200],
])('%s causes an error with its own code and message', async (_, fault, code, message, timeout) => {
  // The browser tries each of its open connections before it reports an error.
  await service.script('GET /auth/config', fault, 10);
  await expect(apiClient.get('/auth/config', { timeoutMs: timeout })).rejects.toMatchObject({
    code,
    message,
  });
});

test('an aborted request fails at once', async () => {
  await service.script('GET /auth/config', { delayMs: 500 });
  const control = new AbortController();
  const call = apiClient.get('/auth/config', { signal: control.signal });
  // The answer is still half a second away, so only the abort can cause this error.
  control.abort();
  await expect(call).rejects.toMatchObject({ code: 'ERR_CANCELED', message: 'canceled' });
});

test('a restored tab uses the newest token of the other windows', async () => {
  const { refresh_token: newest } = await service.signIn();
  const other = openOtherWindow();
  other.addEventListener('message', ({ data: { isWanted } }) => {
    if (isWanted) other.postMessage({ offered: newest });
  });
  // The other window holds this lock.
  void holdLock('vorlane.refresh_token');
  // Written directly, as `windowToken.write` would mark the token as received by this page. A
  // restored tab finds such a token in its session storage without knowing whether it is still the
  // newest.
  sessionStorage.setItem('vorlane.refresh_token', 'outdated');
  await refreshAccessToken();
  expect(await asked('POST /auth/refresh')).toMatchObject([{ body: { refresh_token: newest } }]);
});

test('a user who signs in while other windows are asked for their token stays signed in', async () => {
  const other = openOtherWindow();
  const isAsked = new Promise((resolve) => other.addEventListener('message', resolve));
  void holdLock('vorlane.refresh_token');
  const joining = joinOtherWindows();
  // From here on `joinOtherWindows` has read its own token and is waiting for an offer, so the
  // sign-in below falls into the wait.
  await isAsked;
  resetSession();
  storeTokens(await service.signIn(), true);
  // The new token is a lasting one, so the window's own token is empty both before and after the
  // wait. Only the changed session tells `joinOtherWindows` to drop this offer.
  other.postMessage({ offered: 'of another user' });
  await joining;
  expect(windowToken.read()).toBeUndefined();
});

test('a window offers its token to windows of the same user and to those without a user, but not a token that an earlier page has left', async () => {
  const other = openOtherWindow();
  const offers: string[] = [];
  other.addEventListener('message', ({ data: { offered } }) => {
    if (offered) offers.push(offered);
  });
  sessionStorage.setItem('vorlane.refresh_token', 'of-an-earlier-page');
  other.postMessage({ isWanted: true });
  // That no offer comes can't be polled for, so the test waits. The request must also be handled
  // before the next line, or it would be answered with `received`.
  await pause(100);
  windowToken.write('received');
  windowUser.write('1');
  // The window belongs to user 1, so it stays silent. Of the two requests further down, one names
  // user 1 and the other names nobody, which makes two offers.
  other.postMessage({ isWanted: true, userId: '2' });
  await pause(100);
  expect(offers).toEqual([]);
  other.postMessage({ isWanted: true, userId: '1' });
  other.postMessage({ isWanted: true });
  await expect.poll(() => offers).toEqual(['received', 'received']);
});

test('a refused token is removed from all windows, so that no new window uses it', async () => {
  const { refresh_token: token } = await service.signIn();
  windowToken.write(token);
  // Without `next`, the listener removes the token instead of replacing it.
  openOtherWindow().postMessage({ spent: token });
  await expect.poll(windowToken.read).toBeUndefined();
});
