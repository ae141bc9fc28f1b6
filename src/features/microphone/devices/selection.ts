import { t } from '#i18n/texts.ts';
import { create } from 'zustand';
import { onSessionReset } from '#transport/session/generation.ts';
import { isRecord } from '#base/isRecord.ts';
import { storedRecord } from '#base/stored.ts';
import { isRealMicrophoneId, type MicrophoneDevice } from './devices.ts';
import { releaseMicrophonePreviews } from './previews.ts';
import { UserFacingError } from '../userFacingError.ts';

/** An open question which microphone to take. It ends through `accept` or `cancel`. */
export interface MicrophonePrompt {
  /** The system's default first. */
  devices: MicrophoneDevice[];
  suggestedId: string;
  /** The microphone chosen before is gone. */
  missing: boolean;
  /** Looks again, and gives what can be accepted from then on. */
  refresh(): Promise<MicrophoneDevice[]>;
  accept(device: MicrophoneDevice): void;
  cancel(): void;
}

interface MicrophoneSelection {
  selected?: MicrophoneDevice;
  prompt?: MicrophonePrompt;
  settingsOpen: boolean;
}

const isSelectable = (device: unknown): device is MicrophoneDevice =>
  isRecord(device) &&
  typeof device.deviceId === 'string' &&
  typeof device.label === 'string' &&
  (device.deviceId === 'default' || isRealMicrophoneId(device.deviceId));

const savedMicrophone = storedRecord('vorlane.microphone', (stored) =>
  isSelectable(stored) ? { deviceId: stored.deviceId, label: stored.label } : undefined,
);

export const readSavedMicrophone = (): MicrophoneDevice | undefined => savedMicrophone.read();

/** The choice belongs to the device: it outlives the session, while its dialogs do not. */
export const useMicrophoneSelectionStore = create<MicrophoneSelection>()(() => ({
  selected: readSavedMicrophone(),
  settingsOpen: false,
}));

savedMicrophone.follow(() =>
  useMicrophoneSelectionStore.setState({ selected: readSavedMicrophone() }),
);

export function saveMicrophoneSelection({ deviceId, label }: MicrophoneDevice): void {
  const selected = { deviceId, label };
  if (!isSelectable(selected)) throw new UserFacingError(t('microphone.unavailable'));
  savedMicrophone.write(selected);
  useMicrophoneSelectionStore.setState({ selected });
}

onSessionReset(() => {
  useMicrophoneSelectionStore.getState().prompt?.cancel();
  useMicrophoneSelectionStore.setState({ settingsOpen: false });
  releaseMicrophonePreviews();
});
