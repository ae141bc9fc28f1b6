/*
 * Asks the service whether the account has a password and stores the answer together with the
 * question it belongs to. An answer to an older question reads as loading, so a new user or a
 * reload needs no reset.
 */
import { useEffect, useState } from 'react';
import { accountApi } from '#features/account/api.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';

type PasswordStatus = 'loading' | 'failed' | 'configured' | 'missing';

/** Whether the account has a password. */
export function usePasswordStatus() {
  const userId = useAuthStore(({ user }) => user?.id);
  const [attempt, setAttempt] = useState(0);
  // For a user id of 7 the first question is "7/0", and a reload makes it "7/1".
  const question = `${userId}/${attempt}`;
  const [answer, setAnswer] = useState<{ question: string; status: PasswordStatus }>();
  const status = answer?.question === question ? answer.status : 'loading';

  useEffect(() => {
    if (userId === undefined) return undefined;
    let newest = true;
    const settle = (known: PasswordStatus) => newest && setAnswer({ question, status: known });
    accountApi.getPasswordStatus().then(
      ({ configured }) => settle(configured ? 'configured' : 'missing'),
      () => settle('failed'),
    );
    // Drops a late response to an earlier question, which could otherwise replace a newer answer.
    return () => void (newest = false);
  }, [userId, question]);

  return {
    status,
    reload: () => setAttempt(attempt + 1),
    markConfigured: () => setAnswer({ question, status: 'configured' }),
  };
}
