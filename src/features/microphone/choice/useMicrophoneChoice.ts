/*
 * This hook joins the dialog for choosing a microphone with the level test and gives both one busy
 * flag and one error message. Choosing and starting a test go through the same wrapper, which ends
 * a running test, clears the old message and hands the work a signal that is aborted on unmount.
 */
import { useEffect, useRef, useState } from 'react';
import { isAbortError } from '#transport/failures/errors.ts';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { chooseMicrophone } from '../devices/chooseMicrophone.ts';
import { captureErrorMessage } from '../errorMessage.ts';
import { type MicrophoneLevelTest, useMicrophoneLevelTest } from './useMicrophoneLevelTest.ts';

export interface MicrophoneChoice {
  test: MicrophoneLevelTest;
  busy: boolean;
  /** The message of the last failure. */
  error?: string;
  choose: () => Promise<void>;
  toggleTest: () => Promise<void>;
}

/** Lets the user choose and test a microphone. Only one of these actions runs at a time. */
export function useMicrophoneChoice(): MicrophoneChoice {
  const test = useMicrophoneLevelTest();
  const [busy, run] = useOneAtATime();
  const [error, setError] = useState<string>();
  const shown = useRef(new AbortController());
  useEffect(() => {
    // A controller can't be used again after its abort, so a repeated effect, as in React's Strict
    // Mode, needs a new one.
    shown.current = new AbortController();
    return () => shown.current.abort();
  }, []);

  const attempt = async (work: (signal: AbortSignal) => Promise<void>) => {
    const { signal } = shown.current;
    await run(async () => {
      test.stop();
      setError(undefined);
      try {
        await work(signal);
      } catch (failure) {
        // Cancelling the choice is an AbortError and leaves no message.
        if (!signal.aborted && !isAbortError(failure)) setError(captureErrorMessage(failure));
      }
    });
  };

  return {
    test,
    busy,
    error,
    choose: () => attempt(async (signal) => void (await chooseMicrophone(signal, true))),
    async toggleTest() {
      // Stopping bypasses the wrapper, so it doesn't have to wait for another action.
      if (test.testing) return test.stop();
      await attempt(async (signal) => {
        const device = await chooseMicrophone(signal);
        if (!signal.aborted) await test.start(device);
      });
    },
  };
}
