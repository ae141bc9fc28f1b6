/*
 * Sends a code and tracks what follows from it: the verification that the code belongs to, and the
 * wait before another one can be sent. Both start from stored values, so they survive a reload of
 * the page.
 */
import { useState } from 'react';
import { useCountdown } from '#features/account/session/useCountdown.ts';
import { useTranslation } from '#i18n/texts.ts';
import { isRateLimitedError } from '#transport/failures/errors.ts';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { type ContactMode, sendBindingCode, sentVerification } from './bindContact.ts';
import { readCodeCooldown, startCodeCooldown } from './codeCooldown.ts';

const cooldown = 60;

/** Sends the code that proves that the email address or phone number belongs to the user. */
export function useBindingCode(mode: ContactMode, contact: string) {
  const { t } = useTranslation();
  const showToast = useToast();
  const cooldownKey = `bind-${mode}`;
  // Limit the stored waiting time. If the system clock was set back, it would be too long.
  const [storedSeconds] = useState(() => Math.min(cooldown, readCodeCooldown(cooldownKey)));
  const [secondsLeft, startCountdown] = useCountdown(storedSeconds);
  const [verification, setVerification] = useState(() => sentVerification().read());
  const { saving: sending, save: send } = useSaving();

  // Stores the end of the wait and starts the visible countdown with the same number of seconds.
  const coolDown = () => startCountdown(startCodeCooldown(cooldownKey, cooldown));

  async function sendCode(): Promise<void> {
    const sent = await send(
      async () => {
        const id = await sendBindingCode(mode, contact);
        setVerification({ contact, id });
        // A phone number has an empty verification id, and writing it would overwrite the record
        // of the last email code.
        if (mode === 'email') sentVerification().write({ contact, id });
      },
      (failure) => {
        // A rate limit starts the same full wait as a successful send and returns no error text.
        // Other failures leave the countdown alone, so the user can retry at once.
        if (!isRateLimitedError(failure)) return t('common.operationFailed');
        coolDown();
        return undefined;
      },
    );
    if (!sent) return;
    showToast(t('login.codeSent'), 'success');
    coolDown();
  }

  return { verification, sending, secondsLeft, sendCode };
}
