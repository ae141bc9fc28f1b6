import { create } from 'zustand';
import { isRecord } from '#base/isRecord.ts';
import { storedRecord } from '#base/stored.ts';
import { t } from '#i18n/texts.ts';
import { onSessionReset } from '#transport/session/generation.ts';
import { UserFacingError } from '../userFacingError.ts';
import { isRealMicrophoneId, type MicrophoneDevice } from './devices.ts';
import { releaseMicrophonePreviews } from './previews.ts';

/** The open dialog for choosing a microphone. Ends with `accept` or `cancel`. */
export interface MicrophonePrompt {
  /** The system's default microphone comes first. */
  devices: MicrophoneDevice[];
  suggestedId: string;
  /** Whether the microphone that the user has chosen before isn't connected now. */
  missing: boolean;
  /** Searches again and returns the microphones that `accept` now allows. */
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

/** The chosen microphone belongs to the device, so it is kept when the user signs out. Only the dialogs are closed. */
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
