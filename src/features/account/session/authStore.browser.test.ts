/*
 * Runs the session store in a browser against a scriptable service. Each test prepares tokens,
 * delays or failures, calls actions of the store, and then checks the state, the stored tokens or
 * the requests that the service recorded. The store, the browser storage and the service outlive a
 * test, so the hook before each test resets them. Much of the file is about overlap: a
 * restoration, a sign-in or a sign-out elsewhere happens while a request is still open, and the
 * late response must not win.
 */
import { service } from '#base/testing/service.ts';
import { impersonate } from '#base/testing/impersonate.ts';
import { t } from '#i18n/texts.ts';
import { beforeEach, expect, test, vi } from 'vitest';
import { resetSession } from '#transport/session/generation.ts';
import { isImpersonating } from '#transport/session/impersonation.ts';
import { registerAppCallbacks } from '#transport/appCallbacks.ts';
import { lastingToken, windowToken } from '#transport/session/refreshTokens.ts';
import {
  accessTokenUserId,
  clearTokens,
  getAccessToken,
  hasAccessToken,
  readStoredRefreshToken,
} from '#transport/session/tokens.ts';
import { storedKeys } from '#base/stored.ts';
import { storedDraft } from '#ui/saving/storedDraft.ts';
import { setLanguage } from '#i18n/languages.ts';
import { signInApi } from '#features/account/api.ts';
import { getSignedInUserId, useAuthStore } from './authStore.ts';
import { deleteDataOfDeletedAccounts } from './deletedAccounts.ts';
import { staySignedIn } from './staySignedIn.ts';

const sam = { email: 'sam@example.com', password: 'sample-pass-1' };
const newcomer = { ...sam, email: 'new@example.com' };
/**
 * These mocks stand in for leaving or reloading the page, so that a test can count the calls and
 * go on.
 */
const signOutToLogin = vi.fn<() => void>();
const reloadAfterSession = vi.fn<() => void>();
registerAppCallbacks({ signOutToLogin, reloadAfterSession });

/**
 * Call `auth()` again for each check. The object it returns is a snapshot that later changes of
 * the store don't reach.
 */
const auth = useAuthStore.getState;
const requestsTo = async (call: string) =>
  (await service.requests()).filter((request) => request.call === call);

/** Signs in without "stay signed in", so that the session ends with this window. */
function signInToWindow(credentials: typeof sam): Promise<void> {
  // Must be set before the tokens arrive, because the sign-in reads this choice when it stores
  // them.
  staySignedIn.write(false);
  return auth().signIn(credentials);
}

/** Prepares the state of a new page that finds the refresh token of an earlier visit. */
async function comeBack(keep = lastingToken.write): Promise<void> {
  // Signs in directly at the service, so the store knows nothing of this session except the token
  // that `keep` puts into storage.
  const { refresh_token } = await service.signIn();
  keep(refresh_token);
  // The store sets this flag only when its module loads, and `bootstrap` returns at once without
  // it.
  useAuthStore.setState({ bootstrapping: true });
}

/** Changes local storage in the same way as a sign-out in another window. */
async function leaveElsewhere(userId: number): Promise<void> {
  // A window gets no `storage` event for its own changes. The iframe shares the storage but counts
  // as another window, so its changes do raise the event here.
  const other = document.body.appendChild(document.createElement('iframe'));
  const { localStorage: shared } = other.contentWindow!;
  const ending = `vorlane.session_end.${userId}`;
  const stored = new Promise<void>((resolve) => {
    // The store registered its listener when it was imported, before this one, so it has already
    // handled the event when the promise resolves. The event for the removed token has another key
    // and is skipped.
    const listen = ({ key }: StorageEvent) => {
      if (key !== ending) return;
      window.removeEventListener('storage', listen);
      resolve();
    };
    window.addEventListener('storage', listen);
  });
  shared.removeItem('vorlane.refresh_token');
  shared.setItem(ending, 'signedOut');
  await stored;
  other.remove();
}

beforeEach(async () => {
  // Signs out while the tokens are still stored. The service is reset last, so that the logout
  // request of this cleanup doesn't appear among the requests of the test.
  await auth().signOut();
  localStorage.clear();
  sessionStorage.clear();
  vi.clearAllMocks();
  await service.reset();
});

test('restores an earlier session, and keeps its token in the same storage', async () => {
  await comeBack(windowToken.write);
  // Both calls find `bootstrapping` set. The second makes the first outdated, yet they must share
  // a single refresh request.
  await Promise.all([auth().bootstrap(), auth().bootstrap()]);
  expect(auth()).toMatchObject({ authed: true, bootstrapping: false, user: { username: 'Sam' } });
  expect(await requestsTo('POST /auth/refresh')).toHaveLength(1);
  expect(windowToken.read()).toBeTruthy();
  expect(lastingToken.read()).toBeUndefined();
});

test('keeps trying to restore the session while the service is unavailable', async () => {
  await comeBack();
  await service.script('POST /auth/refresh', { status: 503 }, 3);
  await auth().bootstrap();
  // The action settles after a failure but leaves `bootstrapping` set, because the stored token
  // can still be used.
  expect(auth()).toMatchObject({ bootstrapping: true, authed: false, error: expect.any(Error) });
  // Nothing calls `bootstrap` again here, so the user can only come from the timer that the failed
  // attempt started.
  await expect.poll(() => auth().user).toBeTruthy();
  expect(auth()).toMatchObject({ bootstrapping: false, authed: true, error: undefined });
});

test('loads the user later if the service fails right after the token refresh', async () => {
  await comeBack();
  await service.script('GET /users/me', { status: 502 });
  await auth().bootstrap();
  // The tokens are valid, so the failed user request must not undo the sign-in. The user stays
  // null until the later reload.
  expect(auth()).toMatchObject({ bootstrapping: false, authed: true, user: null });
  await expect.poll(getSignedInUserId).toBe('1');
});

test("doesn't restore a session that ends in another window during the restoration", async () => {
  await comeBack();
  await service.hold('POST /auth/refresh');
  const bootstrap = auth().bootstrap();
  // Waits until the request has reached the service. Otherwise the sign-out could come before the
  // restoration instead of during it.
  await expect.poll(() => requestsTo('POST /auth/refresh')).toHaveLength(1);
  await leaveElsewhere(1);
  await service.release();
  await bootstrap;
  expect(auth()).toMatchObject({ authed: false, bootstrapping: false });
  // The held response arrives after the sign-out, and its tokens must not be stored.
  expect(readStoredRefreshToken()).toBeUndefined();
});

test('a sign-in replaces the session that is being restored', async () => {
  await comeBack();
  await service.script('POST /auth/refresh', { delayMs: 300 });
  const bootstrap = auth().bootstrap();
  await auth().signIn(newcomer);
  // Waits for the delayed response too, so that the check below would notice if it replaced the
  // new user.
  await bootstrap;
  expect(auth()).toMatchObject({ authed: true, loading: false, user: { username: 'New' } });
});

test('if two sign-ins overlap, only the later one counts', async () => {
  await service.script('POST /auth/login', { delayMs: 300 });
  const first = auth().signIn(sam);
  // The delay must apply to the first login, so the second starts only after the first has reached
  // the service.
  await expect.poll(() => requestsTo('POST /auth/login')).toHaveLength(1);
  await signInToWindow(newcomer);
  // The outdated sign-in resolves without storing its tokens. It must not reject, since its
  // failure would no longer concern anyone.
  await first;
  expect(auth().user).toMatchObject({ username: 'New', email: newcomer.email });
  expect(lastingToken.read()).toBeUndefined();
});

// A 503 may pass, so the sign-in counts and the user is loaded later. A 403 is final, so the new
// tokens are cleared and the sign-in rejects.
test.each([
  [503, { authed: true, user: null }, true],
  [403, { authed: false, user: null }, false],
])(
  'if loading the user fails with %i, the sign-in ends with %j',
  async (status, state, hasTokens) => {
    await service.script('GET /users/me', { status });
    const outcome = await auth()
      .signIn(sam)
      .then(
        () => true,
        () => false,
      );
    expect(outcome).toBe(hasTokens);
    expect(auth()).toMatchObject({ ...state, loading: false });
    expect([hasAccessToken(), Boolean(readStoredRefreshToken())]).toEqual([hasTokens, hasTokens]);
  },
);

test('a sign-in fails if the service ends the new session at once', async () => {
  // Ends the session while `signIn` is still waiting for the user. The attempt is then outdated
  // although no newer one exists, which is the case that yields the error text expected below.
  signOutToLogin.mockImplementationOnce(() => {
    clearTokens();
    resetSession();
  });
  await service.script('GET /users/me', { status: 401 });
  await service.script('POST /auth/refresh', { status: 401 });
  await expect(auth().signIn(sam)).rejects.toThrow(t('errors.sessionExpired'));
  expect(auth()).toMatchObject({ authed: false, loading: false });
});

test("a failed sign-in doesn't end the session of another window", async () => {
  // This token belongs to a session that this window didn't start, as if another window had signed
  // in.
  const { refresh_token } = await service.signIn();
  lastingToken.write(refresh_token);
  await expect(auth().signIn({ ...sam, password: 'mistyped' })).rejects.toThrow();
  expect(auth()).toMatchObject({ authed: false, bootstrapping: false });
  // The sign-in failed before it received tokens, so it has none to clear and must leave the
  // shared one in place.
  expect(readStoredRefreshToken()).toBe(refresh_token);
});

test('signing out ends the session at the service, and any impersonation', async () => {
  await auth().signIn(sam);
  impersonate('other');
  // Read both before the sign-out, which removes them. The logout must carry the user's own access
  // token even during an impersonation.
  const [token, own] = [readStoredRefreshToken(), `Bearer ${getAccessToken()}`];
  // Installed after the sign-in, so that the first recorded call belongs to the sign-out.
  const sent = vi.spyOn(window, 'fetch');
  await auth().signOut();
  expect(sent.mock.calls[0]?.[1]?.headers).toMatchObject({ Authorization: own });
  expect(auth()).toMatchObject({ authed: false, user: null, bootstrapping: false });
  expect([hasAccessToken(), readStoredRefreshToken(), isImpersonating()]).toEqual([
    false,
    undefined,
    false,
  ]);
  expect(await requestsTo('POST /auth/logout')).toMatchObject([{ body: { refresh_token: token } }]);
});

test('signs out on this device even if the service is unavailable', async () => {
  await auth().signIn(sam);
  await service.script('POST /auth/logout', { status: 503 });
  await auth().signOut();
  expect([auth().authed, readStoredRefreshToken()]).toEqual([false, undefined]);
});

test("loading the user doesn't overwrite a change that was made during the request", async () => {
  await auth().signIn(sam);
  await service.script('GET /users/me', { delayMs: 300 });
  const load = auth().loadMe();
  await auth().updateMe({ username: 'Samira' });
  // Changes the email only in the store. The service still has the old one, so a response that
  // overwrote the user would show here.
  useAuthStore.setState(({ user }) => ({ user: user && { ...user, email: 'kept' } }));
  await load;
  expect(auth()).toMatchObject({ loading: false, user: { username: 'Samira', email: 'kept' } });
});

test('resumes unfinished uploads after a sign-in, but not when the user is loaded again', async () => {
  const activateRecordingUploadRecoveries = vi.fn(async () => {});
  registerAppCallbacks({
    loadRecordingRecoveries: async () => ({
      activateRecordingUploadRecoveries,
      deactivateRecordingUploadRecoveries: async () => {},
    }),
  });
  await auth().signIn(sam);
  // Polls, because the sign-in doesn't wait for the uploads to resume.
  await expect.poll(() => activateRecordingUploadRecoveries).toHaveBeenCalledOnce();
  await auth().loadMe();
  // Gives a wrongly started second activation one turn of the event loop to show up before the
  // count is checked.
  await new Promise((resolve) => setTimeout(resolve));
  expect(activateRecordingUploadRecoveries).toHaveBeenCalledOnce();
});

test('submitting an onboarding step that is already complete returns the current step', async () => {
  await auth().signIn(newcomer);
  const answer = { step: 'basic_profile', display_name: 'Nia' } as const;
  await auth().submitOnboarding(answer);
  const record = await auth().submitOnboarding(answer);
  expect(record.step).toBe('work_context');
  expect(auth()).toMatchObject({
    error: undefined,
    onboardingLoading: false,
    user: { onboarding_step: 'work_context', declared_profile: { display_name: 'Nia' } },
  });
});

test('ignores onboarding questions in the previous language after the language has changed', async () => {
  await auth().signIn(newcomer);
  await setLanguage('en');
  await service.hold('GET /users/me/onboarding');
  // Both calls ask for the same language, so they share one request. With the French one, that
  // makes the two requests counted below.
  const left = [auth().loadOnboarding(), auth().loadOnboarding()];
  await setLanguage('fr');
  const shown = await auth().loadOnboarding();
  await service.release();
  // The late English response is dropped, and its callers get null instead of outdated questions.
  expect(await Promise.all(left)).toEqual([null, null]);
  expect(auth().onboarding).toBe(shown);
  expect(await requestsTo('GET /users/me/onboarding')).toHaveLength(2);
});

/** Returns an unused phone number with the code that was sent to it. */
async function proveNumber() {
  const phone = `+1555${Date.now()}`;
  await service.post('/auth/sms-code', { phone });
  return { phone, code: (await service.codes()).at(-1)!.code };
}

/** Sends the next request twice, as browsers do after a lost connection. */
function sendNextTwice(): void {
  // Keeps the current function, because the mock below would otherwise call itself.
  const { fetch } = window;
  vi.spyOn(window, 'fetch').mockImplementationOnce(async (...sent) => {
    await fetch(...sent);
    return fetch(...sent);
  });
}

/** Lets the service handle the next request to this path, but drops the response. */
function loseNextAnswer(path: string): void {
  const { fetch } = window;
  window.fetch = async (address, settings) => {
    // Waits for the response before dropping it, so that the service has already acted on the
    // request.
    const answer = await fetch(address, settings);
    if (!String(address).endsWith(path)) return answer;
    // Only one response is lost. Requests to other paths pass through and leave the trap set.
    window.fetch = fetch;
    throw new TypeError('The answer got lost');
  };
}

test('binds a phone number even if the request is sent twice, but not with a wrong code', async () => {
  await auth().signIn(newcomer);
  const number = await proveNumber();
  // Comes after `proveNumber`, so that the doubled request is the binding itself.
  sendNextTwice();
  await auth().bindPhone(number);
  expect(auth().user).toMatchObject({ phone: number.phone });

  // The page may not know about a number that another device has bound. A wrong code must fail all the same, and the
  // account is loaded again.
  useAuthStore.setState(({ user }) => ({ user: user && { ...user, auth_bindings: [] } }));
  await expect(auth().bindPhone({ phone: '+15550101', code: 'wrong' })).rejects.toThrow();
  await expect.poll(() => auth().user?.auth_bindings).toHaveLength(2);
});

test('after a lost response, a code still works in the same browser, but in no other', async () => {
  const email = 'ada@example.com';
  const sendCode = () => signInApi.sendEmailCode(email, 'register');
  loseNextAnswer('/auth/email/send-code');
  await expect(sendCode()).rejects.toMatchObject({ code: 'ERR_NETWORK' });
  const { verification_id } = await sendCode();
  const { code } = (await service.codes()).at(-1)!;
  const about = { email, code, verification_id, username: 'Ada', password: 'first-pass-1' };
  const register = () => auth().register({ ...about, invite_code: '' });
  loseNextAnswer('/auth/email/register');
  await expect(register()).rejects.toMatchObject({ code: 'ERR_NETWORK' });
  // Sends the same code again. The first request already used it at the service, but this browser
  // never saw the response.
  await register();
  expect(auth().user).toMatchObject({ email });

  const { fetch } = window;
  // Leaves out the cookies, so the service sees the same data as if from a different browser and
  // must refuse it.
  vi.spyOn(window, 'fetch').mockImplementationOnce((address, settings) =>
    fetch(address, { ...settings, credentials: 'omit' }),
  );
  await expect(register()).rejects.toMatchObject({ response: { status: 400 } });
});

test('changing the password keeps the user signed in, with new tokens', async () => {
  await signInToWindow(sam);
  const before = readStoredRefreshToken();
  const { password: currentPassword } = sam;
  await auth().changePassword({ currentPassword, newPassword: 'another-pass-2' });
  expect(readStoredRefreshToken()).not.toBe(before);
  expect(lastingToken.read()).toBeUndefined();
  // The old password is no longer the current one, so the service answers 400. That failure must
  // not end the session.
  await expect(
    auth().changePassword({ currentPassword, newPassword: 'third' }),
  ).rejects.toMatchObject({ response: { status: 400 } });
  expect(auth()).toMatchObject({ authed: true, loading: false });
});

// The columns are the case, whether to stay signed in, the offset added to the user's id, and the
// expected number of reloads. An offset of 1 makes the sign-out concern somebody else.
test.each([
  ['ends a shared session', true, 0, 1],
  ['ends the own session of this window', false, 0, 1],
  ["doesn't affect another user", true, 1, 0],
])('signing out in another window %s', async (_, stays, others, ended) => {
  staySignedIn.write(stays);
  await auth().signIn(newcomer);
  await leaveElsewhere(accessTokenUserId()! + others);
  expect(reloadAfterSession).toHaveBeenCalledTimes(ended);
  expect(hasAccessToken()).toBe(ended === 0);
});

test.each([
  ['deletes the recordings of a deleted account', 200],
  ['keeps all recordings if the service has not deleted the account', 503],
])('the next start %s', async (_, status) => {
  const deleteRecordingsOf = vi.fn<(userId: number) => Promise<void>>(async () => {});
  registerAppCallbacks({ deleteRecordingsOf });
  await auth().signIn(newcomer);
  const userId = accessTokenUserId()!;
  await service.script('DELETE /users/me', { status });
  await auth()
    .deleteMe()
    .catch(() => {});
  expect(auth().authed).toBe(status !== 200);
  expect(deleteRecordingsOf).not.toHaveBeenCalled();
  // The first start fails and keeps the id, the second deletes and removes it, and the third finds
  // nothing. That makes two calls after a 200, and none after a 503.
  deleteRecordingsOf.mockRejectedValueOnce(new Error('The page was closed'));
  for (let starts = 0; starts < 3; starts += 1) await deleteDataOfDeletedAccounts();
  expect(deleteRecordingsOf.mock.calls).toEqual(status === 200 ? [[userId], [userId]] : []);
});

test('a page from the back/forward cache that missed a sign-out deletes the drafts of its user, and no other session', async () => {
  await auth().signIn(newcomer);
  const userId = accessTokenUserId();
  const onDevice = storedDraft({ kind: 'note' });
  onDevice.note(() => 'Typed last');
  // Written by this window itself, so no `storage` event follows and the store learns of the
  // sign-out only from `pageshow`.
  localStorage.setItem('vorlane.refresh_token', 'of-the-next-user');
  localStorage.setItem(`vorlane.session_end.${userId}`, 'signedOut');
  window.dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true }));
  expect(reloadAfterSession).toHaveBeenCalledOnce();
  expect(localStorage.getItem('vorlane.refresh_token')).toBe('of-the-next-user');

  // The `pagehide` handlers must not store the draft again.
  window.dispatchEvent(new PageTransitionEvent('pagehide'));
  expect(storedKeys(`vorlane.unsavedWords.${userId}`)).toEqual([]);
});
