/*
 * This code decides which microphone a capture uses: the saved one, the system default, or one
 * that the user picks in a dialog. It makes sure of the permission first, then either looks the
 * saved choice up or puts a prompt into the selection store. The dialog answers through the
 * functions of that prompt, which settle the waiting promise. Only one prompt can be open, and an
 * aborted signal ends the wait like a cancellation.
 */
import { t } from '#i18n/texts.ts';
import { UserFacingError } from '../userFacingError.ts';
import {
  isRealMicrophoneId,
  listMicrophones,
  type MicrophoneDevice,
  microphoneSelectionCancelled,
  systemDefaultMicrophone,
} from './devices.ts';
import { ensureMicrophoneAccess } from './guard.ts';
import { listLabelledMicrophones } from './labelledMicrophones.ts';
import { releaseMicrophonePreviews } from './previews.ts';
import {
  type MicrophonePrompt,
  saveMicrophoneSelection,
  useMicrophoneSelectionStore,
} from './selection.ts';

const { getState, setState } = useMicrophoneSelectionStore;

const findDevice = (devices: MicrophoneDevice[], deviceId?: string) =>
  devices.find((device) => device.deviceId === deviceId);

function refuseSecondPrompt(): void {
  if (getState().prompt) throw new UserFacingError(t('microphone.selectionPending'));
}

function refuseAborted(signal?: AbortSignal): void {
  if (signal?.aborted) throw microphoneSelectionCancelled();
}

/** Opens the dialog for choosing a microphone, and waits for the user's choice. */
function askUser(devices: MicrophoneDevice[], signal?: AbortSignal): Promise<MicrophoneDevice> {
  const savedId = getState().selected?.deviceId;
  const isListed = findDevice(devices, savedId) !== undefined;
  return new Promise((resolve, reject) => {
    const close = (end: () => void) => {
      // Only the prompt that is still open may close. A second answer, or one to an older prompt,
      // has no effect and can't remove a newer prompt from the store.
      if (getState().prompt !== prompt) return;
      signal?.removeEventListener('abort', prompt.cancel);
      releaseMicrophonePreviews();
      setState({ prompt: undefined });
      end();
    };
    const prompt: MicrophonePrompt = {
      devices,
      suggestedId: isListed ? savedId! : 'default',
      missing: savedId !== undefined && isRealMicrophoneId(savedId) && !isListed,
      // The new list replaces the one on the prompt itself, because `accept` checks against it.
      // The store isn't told, so the caller has to show the returned list.
      async refresh() {
        prompt.devices = [systemDefaultMicrophone(), ...(await listMicrophones())];
        return prompt.devices;
      },
      accept(device) {
        // Id and label must both match the current list. A device that has gone gives undefined
        // here, so the answer is ignored and the prompt stays open.
        if (findDevice(prompt.devices, device.deviceId)?.label !== device.label) return;
        close(() => {
          saveMicrophoneSelection(device);
          resolve(device);
        });
      },
      cancel: () => close(() => reject(microphoneSelectionCancelled())),
    };
    signal?.addEventListener('abort', prompt.cancel);
    setState({ prompt });
  });
}

async function savedOrDefault(signal?: AbortSignal): Promise<MicrophoneDevice> {
  const { selected } = getState();
  if (!selected || selected.deviceId === 'default') return systemDefaultMicrophone();
  // Passing the saved microphone matters while the browser hides the ids: the list then holds just
  // that one, and the lookup below finds it.
  const devices = await listMicrophones(selected);
  refuseAborted(signal);
  // A missing microphone is replaced for this call only; the saved choice stays for when it is
  // connected again.
  return findDevice(devices, selected.deviceId) ?? systemDefaultMicrophone();
}

/** Returns the microphone for the next recording. With `mustAsk`, the user has to choose a microphone now. */
export async function chooseMicrophone(
  signal?: AbortSignal,
  mustAsk = false,
): Promise<MicrophoneDevice> {
  refuseAborted(signal);
  if ((await ensureMicrophoneAccess('auto')) !== 'granted') throw microphoneSelectionCancelled();
  refuseAborted(signal);
  refuseSecondPrompt();
  if (!mustAsk) return savedOrDefault(signal);
  const devices = [systemDefaultMicrophone(), ...(await listLabelledMicrophones(signal))];
  refuseAborted(signal);
  // Another call may have opened a prompt while the microphones were listed. After this check
  // nothing is awaited before `askUser` stores its prompt, so two can't slip through.
  refuseSecondPrompt();
  return askUser(devices, signal);
}
