/*
 * Binds in two stages: `waitFor` waits for the answer without marking the hook as saving, and
 * `save` then sends the code to the store. Unbinding uses the same `save`, so `appleBinding` is
 * true during either request.
 */
import { authorizeAppleSignIn } from '#features/account/externalSignIn/nativeSignIn.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { sessionGuard } from '#transport/session/generation.ts';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { bindingFailureText } from './bindingFailure.ts';
import { useAnswerFromElsewhere } from './useAnswerFromElsewhere.ts';

/** Links an Apple ID to the account, and removes the link. */
export function useAppleBinding(enabled: boolean) {
  const { t } = useTranslation();
  const showToast = useToast();
  const { saving, save } = useSaving();
  const { waitFor } = useAnswerFromElsewhere();

  async function bind(): Promise<void> {
    const answer = authorizeAppleSignIn();
    // Drops the answer if a newer attempt has replaced this one or the session has changed.
    if (!(await waitFor(answer))) return;
    await save(
      async () => {
        const isSameSession = sessionGuard();
        // The answer has already settled here. Awaiting it inside `save` lets a rejection reach
        // the failure callback below, which turns it into a text.
        const code = await answer;
        if (!code) return;
        const { bindOAuthIdentity } = useAuthStore.getState();
        await bindOAuthIdentity('apple', { kind: 'authorization_code', code });
        // Keeps the toast from a user who signed in while the request was running.
        if (isSameSession()) showToast(t('appleSignIn.bound'), 'success');
      },
      (failure) => bindingFailureText(failure, 'appleSignIn.failed', 'appleSignIn.boundElsewhere'),
    );
  }

  return {
    appleBinding: saving,
    startAppleBinding: async () => {
      if (enabled) await bind();
    },
    async unbindApple(): Promise<boolean> {
      const unbound = await save(() => useAuthStore.getState().unbindOAuthIdentity('apple'));
      if (unbound) showToast(t('appleSignIn.unbound'), 'success');
      return unbound;
    },
  };
}
