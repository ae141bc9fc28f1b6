/*
 * Asks for a microphone and answers the prompt through its `accept` or `cancel`. The list starts
 * with the prompt's devices, and each successful refresh replaces it, whether the button or a
 * device change caused it. The choice is kept as an ID apart from the list, so it can disappear
 * with its device and come back with it. A running level test is stopped before a refresh, another
 * choice or the acceptance.
 */
import { useCallback, useEffect, useId, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { Button } from '#ui/base/Button.tsx';
import { Notice } from '#ui/base/Notice.tsx';
import { LaptopIcon, MicIcon, SmartphoneIcon, XIcon } from '#ui/icons/icons.ts';
import { AnimatedIcon } from '#ui/motion/AnimatedIcon.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import {
  isBuiltInMicrophone,
  isPhoneContinuityMicrophone,
  type MicrophoneDevice,
} from '../devices/devices.ts';
import type { MicrophonePrompt } from '../devices/selection.ts';
import { MicrophoneRow } from './MicrophoneRow.tsx';
import { MicrophoneTestButton, MicrophoneTestMeter } from './MicrophoneTestButton.tsx';
import { useMicrophoneLevelTest } from './useMicrophoneLevelTest.ts';

function iconOf(device: MicrophoneDevice) {
  // The order matters: a device that passes both checks gets the laptop.
  if (isBuiltInMicrophone(device)) return LaptopIcon;
  return isPhoneContinuityMicrophone(device) ? SmartphoneIcon : MicIcon;
}

/** Lets the user choose a microphone before a recording. */
export function MicrophoneChooser({ prompt }: { prompt: MicrophonePrompt }) {
  const { t } = useTranslation();
  const name = useId();
  const [devices, setDevices] = useState(prompt.devices);
  const [chosenId, setChosenId] = useState(prompt.suggestedId);
  // Counts the refreshes that are still running, because a device change can start one while
  // another waits. The icon turns until the count is back at 0. With two running, the first to end
  // leaves 1, where a boolean would already stop the icon.
  const [refreshes, setRefreshes] = useState(0);
  const [refreshError, setRefreshError] = useState<string>();
  const test = useMicrophoneLevelTest();
  const { stop } = test;
  // Undefined if the list has no device with this ID. Then the notice appears and the buttons for
  // testing and accepting are disabled, which is why their handlers may use `chosen!`.
  const chosen = devices.find(({ deviceId }) => deviceId === chosenId);

  const refresh = useCallback(async () => {
    stop();
    setRefreshes((count) => count + 1);
    try {
      setDevices(await prompt.refresh());
      setRefreshError(undefined);
    } catch (failure) {
      // The previous list stays, so the user can still choose from it after a failure.
      setRefreshError(errorMessage(failure));
    }
    // Runs after success and failure alike, because the failure is caught above. Without it the
    // icon would never stop.
    setRefreshes((count) => count - 1);
  }, [prompt, stop]);

  // Listens for microphones that are plugged in or removed. If `refresh` changes, aborting removes
  // the old listener before the new one is added, so one change of devices doesn't cause two
  // refreshes.
  useEffect(() => {
    const listening = new AbortController();
    navigator.mediaDevices?.addEventListener('devicechange', () => void refresh(), {
      signal: listening.signal,
    });
    return () => listening.abort();
  }, [refresh]);

  // A failed refresh hides the error of a test until a later refresh succeeds. The refresh error
  // is shown as it is, while the test error is a text key.
  const error = refreshError ?? (test.error && t(test.error));
  return (
    <div className="grid gap-4 p-5">
      <header className="flex items-center gap-1">
        <h2 className="min-w-0 flex-1 text-base font-semibold">{t('microphone.choose')}</h2>
        <Button
          variant="ghost"
          size="icon-sm"
          aria-label={t('microphone.refresh')}
          tooltip
          onClick={() => void refresh()}
        >
          <AnimatedIcon kind="refresh" busy={refreshes > 0} size={16} />
        </Button>
        <Button
          variant="ghost"
          size="icon-sm"
          aria-label={t('common.cancel')}
          onClick={prompt.cancel}
        >
          <XIcon size={16} />
        </Button>
      </header>
      {(prompt.missing || !chosen) && <ErrorNotice message={t('microphone.unavailable')} />}
      <fieldset className="-mx-2 grid min-w-0 gap-1">
        <legend className="sr-only">{t('microphone.source')}</legend>
        {devices.map((device) => (
          <MicrophoneRow
            key={device.deviceId}
            name={name}
            icon={iconOf(device)}
            title={device.label || t('microphone.unnamed')}
            hint={isBuiltInMicrophone(device) && t('microphone.builtIn')}
            checked={device === chosen}
            onChoose={() => {
              // The test was started for the previous device, so its levels would be misleading
              // beside the new choice.
              stop();
              setChosenId(device.deviceId);
            }}
          />
        ))}
      </fieldset>
      {chosen && isPhoneContinuityMicrophone(chosen) && (
        <Notice icon={<SmartphoneIcon size={16} />}>
          {t('microphone.iphoneConfirm', { name: chosen.label })}
        </Notice>
      )}
      <div className="flex items-center gap-4">
        <MicrophoneTestButton
          testing={test.testing}
          disabled={!chosen}
          onClick={() => (test.testing ? stop() : void test.start(chosen!))}
        />
        <MicrophoneTestMeter {...test} />
      </div>
      {error && <ErrorNotice message={error} />}
      <footer className="flex flex-wrap justify-end gap-2">
        <Button variant="secondary" onClick={prompt.cancel}>
          {t('common.cancel')}
        </Button>
        <Button
          disabled={!chosen}
          onClick={() => {
            stop();
            prompt.accept(chosen!);
          }}
        >
          {t('microphone.useDevice')}
        </Button>
      </footer>
    </div>
  );
}
