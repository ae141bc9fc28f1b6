import { abortableDelay } from '#base/abortable.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { afterSignInHandoff } from '#features/account/session/referral.ts';
import { takeWechatReturnTo } from '#features/account/session/returnPath.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { prefersReducedMotion } from '#ui/environment/reducedMotion.ts';
import type { ServerFieldError } from '#ui/form/Form.tsx';
import { asksForSmsConsent, consentFor } from './consent.ts';
import { type Login, typedIdentifier } from './login.ts';
import type { LoginState } from './loginStore.ts';
import { sentCode } from './sentCode.ts';
import { isInviteFailure, fieldError, signInError } from './signInFailure.ts';

function hasAgreed(login: Login): boolean {
  const { agreed, smsConsent } = login.store.getState();
  if (!asksForSmsConsent()) return agreed;
  return consentFor(smsConsent, typedIdentifier(login)).confirmation;
}

/** Runs a sign-in, unless another sign-in is running. Shows an error if the user hasn't agreed to the terms. */
export async function trySignIn(
  login: Login,
  method: NonNullable<LoginState['runningMethod']>,
  signIn: () => Promise<void>,
): Promise<void> {
  const { store } = login;
  if (store.getState().runningMethod || useAuthStore.getState().loading) return;
  if (!hasAgreed(login)) {
    showRefusal(login, fieldError('login.agreementRequired'));
    return;
  }
  login.dismissToast();
  const attemptCount = store.getState().attemptCount + 1;
  store.setState({ runningMethod: method, attemptCount });
  try {
    await signIn();
  } finally {
    if (store.getState().attemptCount === attemptCount)
      store.setState({ runningMethod: undefined, entering: false });
  }
}

/**
 * Waits for the response of another application, such as WeChat. Meanwhile, the user can start another sign-in, because
 * the response may never come. Returns undefined, also in place of an error, if the user has started another sign-in or
 * left the page.
 */
export async function waitForOtherApp<Answer>(
  { store, isShown }: Login,
  ask: () => Promise<Answer>,
): Promise<Answer | undefined> {
  const { runningMethod, attemptCount } = store.getState();
  const isNewest = () => store.getState().attemptCount === attemptCount;
  store.setState({ runningMethod: undefined });
  try {
    const answer = await ask();
    return isNewest() && isShown() ? answer : undefined;
  } catch (failure) {
    if (isNewest() && isShown()) throw failure;
    return undefined;
  } finally {
    if (isNewest()) store.setState({ runningMethod });
  }
}

/** Opens the page that the user wanted to see before the sign-in. */
export async function openNextPage({ store, returnTo, navigate, isShown }: Login): Promise<void> {
  // Another window may have ended the session.
  if (!useAuthStore.getState().authed) return;
  const isSameSession = sessionGuard();
  // Remove what was stored for this sign-in.
  afterSignInHandoff();
  takeWechatReturnTo();
  sentCode.remove();
  // Show the message "Signing you in…" for a moment.
  store.setState({ entering: true });
  await abortableDelay(prefersReducedMotion() ? 90 : 360);
  if (isShown() && isSameSession()) await navigate(returnTo, { replace: true });
}

/** Shows an error as a toast and at the field to which it refers. */
export function showRefusal({ store, showToast }: Login, refused: ServerFieldError): void {
  store.setState({ refused });
  showToast(refused.reason, 'error');
}

export function reportSignInFailure(
  { store, reportFailure }: Login,
  failure: unknown,
  methodTexts?: Parameters<typeof signInError>[1],
): void {
  const refused = signInError(failure, methodTexts);
  store.setState({ refused, ...(isInviteFailure(failure) && { inviteDemanded: true }) });
  reportFailure(failure, { message: refused.reason });
}

/** Signs in with the data of a form, and then opens the next page. */
export const submitSignIn = (
  login: Login,
  signIn: () => Promise<void>,
  onFailure: (failure: unknown) => void,
): Promise<void> =>
  trySignIn(login, 'form', async () => {
    try {
      await signIn();
      await openNextPage(login);
    } catch (failure) {
      onFailure(failure);
    }
  });
