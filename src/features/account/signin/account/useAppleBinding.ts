/*
 * Runs the linking and unlinking of an Apple ID through one shared function, which handles the
 * lock, the busy state, the toasts and a change of session. bind and unbind only do the work and
 * tell whether something changed.
 */
import { useRef, useState } from 'react';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { authorizeAppleSignIn } from '#features/account/session/nativeSignIn.ts';
import type { TextKey } from '#texts/keys.ts';
import { useTranslation } from '#texts/texts.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { bindingFailureText } from './bindingFailure.ts';

/** Links the user's Apple ID to the account, and takes it away again. */
export function useAppleBinding(enabled: boolean) {
  const { t } = useTranslation();
  const showToast = useToast();
  const reportFailure = useErrorToast();
  const [appleBinding, setAppleBinding] = useState(false);
  // A ref beside the state, because it changes at once. Two calls before the next render would
  // both still see appleBinding as false.
  const running = useRef(false);

  /** One change at a time. Tells whether it succeeded, in the session that asked for it. */
  async function run(
    change: () => Promise<boolean>,
    done: TextKey,
    textOf: (failure: unknown) => string,
  ): Promise<boolean> {
    if (running.current) return false;
    running.current = true;
    setAppleBinding(true);
    const isSameSession = sessionGuard();
    try {
      const changed = await change();
      // False from change, as when no code was obtained, ends quietly. The same goes for a session
      // that ended meanwhile, even if the change itself went through.
      if (!changed || !isSameSession()) return false;
      showToast(t(done), 'success');
      return true;
    } catch (failure) {
      if (isSameSession()) reportFailure(failure, undefined, { message: textOf(failure) });
      return false;
    } finally {
      running.current = false;
      setAppleBinding(false);
    }
  }

  async function bind(): Promise<boolean> {
    const isSameSession = sessionGuard();
    const code = await authorizeAppleSignIn();
    // The session can change while Apple's dialog is open. The code must then not be linked to the
    // account that is signed in now.
    if (!code || !isSameSession()) return false;
    const { bindOAuthIdentity } = useAuthStore.getState();
    await bindOAuthIdentity('apple', { kind: 'authorization_code', code });
    return true;
  }

  async function unbind(): Promise<boolean> {
    await useAuthStore.getState().unbindOAuthIdentity('apple');
    return true;
  }

  return {
    appleBinding,
    // Only linking depends on enabled. An existing link can be removed even when it is false.
    startAppleBinding: async () => {
      if (!enabled) return;
      await run(bind, 'appleSignIn.bound', (failure) =>
        bindingFailureText(failure, 'appleSignIn.failed'),
      );
    },
    unbindApple: () => run(unbind, 'appleSignIn.unbound', errorMessage),
  };
}
