import { t } from '#i18n/texts.ts';

export interface MicrophoneDevice {
  deviceId: string;
  label: string;
}

/**
 * Whether the id belongs to one particular microphone. Browsers list the system's default microphone a second time as
 * `default` and `communications`.
 */
export const isRealMicrophoneId = (deviceId: string): boolean =>
  deviceId !== '' && deviceId !== 'default' && deviceId !== 'communications';

export const systemDefaultMicrophone = (): MicrophoneDevice => ({
  deviceId: 'default',
  label: t('microphone.systemDefault'),
});

const phoneLabels = /iphone|continuity|连续互通|連係|連携/i;
const builtInLabels =
  /macbook|\bbuilt[ -]?in\b|internal|内置|內建|内蔵|내장|integrado|integre|intégré/i;

export const isPhoneContinuityMicrophone = ({ label }: MicrophoneDevice): boolean =>
  phoneLabels.test(label);

export const isBuiltInMicrophone = (device: MicrophoneDevice): boolean =>
  !isPhoneContinuityMicrophone(device) && builtInLabels.test(device.label);

export const stopStreamTracks = (stream: MediaStream): void =>
  stream.getTracks().forEach((track) => track.stop());

export const microphoneSelectionCancelled = (): Error =>
  new DOMException('Microphone selection cancelled', 'AbortError');

/**
 * Returns the connected microphones. Firefox and Safari hide all ids until the page has opened a microphone. Then only
 * the chosen microphone is returned, because it may be connected.
 */
export async function listMicrophones(chosen?: MicrophoneDevice): Promise<MicrophoneDevice[]> {
  const devices = await navigator.mediaDevices.enumerateDevices();
  const inputs = devices.filter(({ kind }) => kind === 'audioinput');
  const areIdsHidden = inputs.some(({ deviceId }) => deviceId === '');
  return (areIdsHidden && chosen ? [chosen] : inputs)
    .filter(({ deviceId }) => isRealMicrophoneId(deviceId))
    .map(({ deviceId, label }) => ({ deviceId, label }));
}
