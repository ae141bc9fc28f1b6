/*
 * This hook keeps the state of a level test: whether it runs, the latest levels and the key of an
 * error text. Starting a test ends the previous one and gives the new one its own abort
 * controller, whose signal also closes the microphone. The test ends as well when the previews are
 * released, the page is hidden or the component unmounts.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import type { TextKey } from '#i18n/keys.ts';
import type { MicrophoneDevice } from '../devices/devices.ts';
import { followMicrophoneLevel } from '../devices/microphoneLevel.ts';
import { onReleaseMicrophonePreviews } from '../devices/previews.ts';

const levelsShown = 28;

export interface MicrophoneLevelTest {
  testing: boolean;
  /** Values from 0 to 1, the newest last. */
  levels: readonly number[];
  error?: TextKey;
  start: (device: MicrophoneDevice) => Promise<void>;
  stop: () => void;
}

/** Lets the user test a microphone by watching its level. */
export function useMicrophoneLevelTest(): MicrophoneLevelTest {
  const [testing, setTesting] = useState(false);
  const [levels, setLevels] = useState<readonly number[]>([]);
  const [error, setError] = useState<TextKey>();
  const running = useRef<AbortController>(undefined);

  const stop = useCallback(() => {
    running.current?.abort();
    running.current = undefined;
    setTesting(false);
    setLevels([]);
  }, []);

  const start = useCallback(
    async ({ deviceId }: MicrophoneDevice) => {
      stop();
      setError(undefined);
      setTesting(true);
      const { signal } = (running.current = new AbortController());
      try {
        // `slice(1 - 28)` keeps the last 27 levels, and the new one makes 28. With only 3 levels
        // it keeps all 3, so the list grows to 4.
        await followMicrophoneLevel(deviceId, signal, (level) =>
          setLevels((before) => [...before.slice(1 - levelsShown), level]),
        );
      } catch (failure) {
        // An aborted test may already have been replaced by a newer one, which `stop` would end.
        if (signal.aborted) return;
        // This also aborts the signal, which closes a stream that was opened before the failure.
        stop();
        console.error('[microphone-test]', failure);
        setError('microphone.testFailed');
      }
    },
    [stop],
  );

  useEffect(() => {
    const forget = onReleaseMicrophonePreviews(stop);
    const stopHidden = () => {
      if (document.hidden) stop();
    };
    document.addEventListener('visibilitychange', stopHidden);
    return () => {
      forget();
      document.removeEventListener('visibilitychange', stopHidden);
      stop();
    };
  }, [stop]);

  return { testing, levels, error, start, stop };
}
