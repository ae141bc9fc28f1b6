/*
 * Edits the stored preference, which is either the system's default or one particular device. A
 * chosen row is saved at once, without a button to confirm. While a recorder is busy, the rows,
 * the test and the detection are disabled, and a notice tells the saved preference apart from the
 * input in use. The list of devices comes from the detection and may still be undefined, so the
 * row for the system's default doesn't depend on it.
 */
import { useId } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Notice } from '#ui/base/Notice.tsx';
import { MicIcon, SmartphoneIcon } from '#ui/icons/icons.ts';
import { AnimatedIcon } from '#ui/motion/AnimatedIcon.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import {
  isPhoneContinuityMicrophone,
  type MicrophoneDevice,
  systemDefaultMicrophone,
} from '../devices/devices.ts';
import { saveMicrophoneSelection, useMicrophoneSelectionStore } from '../devices/selection.ts';
import { useMicrophoneUse } from '../inUse.ts';
import { MicrophoneRow } from './MicrophoneRow.tsx';
import { MicrophoneTestButton, MicrophoneTestMeter } from './MicrophoneTestButton.tsx';
import { useMicrophoneDetection } from './useMicrophoneDetection.ts';
import { useMicrophoneLevelTest } from './useMicrophoneLevelTest.ts';

/** Lets the user choose and test the microphone for the next recordings. */
export function MicrophoneSettingsContent() {
  const { t } = useTranslation();
  const name = useId();
  const selected = useMicrophoneSelectionStore((selection) => selection.selected);
  // `current` is the input of the running recording, which can differ from the saved preference.
  // It may be undefined, and then its line is left out.
  const { busy: recorderBusy, microphone: current } = useMicrophoneUse();
  const test = useMicrophoneLevelTest();
  const { detecting, devices, failed, detect, cancel } = useMicrophoneDetection(
    recorderBusy,
    test.stop,
  );

  // No saved device and a saved ID of `default` mean the same, so both check the first row.
  const followsSystem = !selected || selected.deviceId === 'default';
  const preference = followsSystem ? systemDefaultMicrophone() : selected;
  // The system's default counts as available even without a list. A particular device must be in
  // the list: if `b` is saved and the list has `a` and `c`, this is false, no device row is
  // checked, the test is disabled and a text says that the preference is unavailable. Without a
  // list the test is disabled too, but that text is held back. If the list is empty and a device
  // is saved, the text about the preference comes before the one about no devices.
  const available =
    followsSystem || !!devices?.some(({ deviceId }) => deviceId === preference.deviceId);
  // Browsers leave the label empty until the page may use the microphone, so `??` wouldn't be
  // enough here.
  const labelOf = ({ label }: MicrophoneDevice) => label || t('microphone.unnamed');

  // Used by all rows. The disabled fieldset keeps it from being called while a recorder is busy.
  function save(device: MicrophoneDevice) {
    // The detection and the test still belong to the old preference, so they end before the new
    // one is stored.
    cancel();
    test.stop();
    saveMicrophoneSelection(device);
  }

  return (
    <div className="grid gap-4">
      {recorderBusy && (
        <Notice>
          <output className="grid gap-0.5">
            <p className="text-ink">{t('microphone.changeAfterRecording')}</p>
            {current && <p>{t('microphone.currentInput', { name: labelOf(current) })}</p>}
            <p>{t('microphone.savedPreference', { name: labelOf(preference) })}</p>
          </output>
        </Notice>
      )}
      <fieldset disabled={recorderBusy} className="-mx-2 grid min-w-0 gap-1">
        <legend className="sr-only">{t('microphone.source')}</legend>
        <MicrophoneRow
          name={name}
          icon={MicIcon}
          title={t('microphone.followSystem')}
          hint={t('microphone.followSystemHint')}
          checked={followsSystem}
          onChoose={() => save(systemDefaultMicrophone())}
        />
        {devices?.map((device) => (
          <MicrophoneRow
            key={device.deviceId}
            name={name}
            icon={MicIcon}
            title={labelOf(device)}
            checked={device.deviceId === preference.deviceId}
            onChoose={() => save(device)}
          />
        ))}
      </fieldset>
      {devices && (!available || devices.length === 0) && (
        <output className="block text-muted">
          {t(available ? 'microphone.noDevices' : 'microphone.preferenceUnavailable')}
        </output>
      )}
      {isPhoneContinuityMicrophone(preference) && (
        <Notice icon={<SmartphoneIcon size={16} />}>
          {t('microphone.iphoneConfirm', { name: preference.label })}
        </Notice>
      )}
      {failed && <ErrorNotice message={t('microphone.detectFailed')} />}
      <footer className="flex flex-wrap items-center gap-x-4 gap-y-3">
        <MicrophoneTestButton
          testing={test.testing}
          disabled={recorderBusy || detecting || !available}
          onClick={() => (test.testing ? test.stop() : void test.start(preference))}
        />
        <Button
          variant="ghost"
          size="icon-sm"
          aria-label={t('microphone.detectDevices')}
          tooltip
          disabled={recorderBusy}
          onClick={() => void detect({ withPermission: true })}
        >
          <AnimatedIcon kind="refresh" busy={detecting} size={16} />
        </Button>
        <MicrophoneTestMeter {...test} />
      </footer>
      {test.error && <ErrorNotice message={t(test.error)} />}
    </div>
  );
}
