/*
 * This code searches for microphones and publishes the progress, the list and a failure in a small
 * store that belongs to one detector. A plain search only lists the devices, while a search with
 * permission may ask the user and open a microphone to learn the labels. Each search has its own
 * signal, and a result that arrives after its abort is dropped.
 */
import { createStore } from 'zustand';
import { useMicrophoneUse } from '../inUse.ts';
import { listMicrophones, type MicrophoneDevice } from './devices.ts';
import { ensureMicrophoneAccess } from './guard.ts';
import { listLabelledMicrophones } from './labelledMicrophones.ts';
import { useMicrophoneSelectionStore } from './selection.ts';

interface Detection {
  detecting: boolean;
  /** Undefined before the first search. */
  devices?: MicrophoneDevice[];
  failed: boolean;
}

const isRecorderFree = () => !useMicrophoneUse.getState().busy;

/** Asks for the permission first, because browsers hide the names of the microphones without it. */
async function findWithPermission(signal: AbortSignal): Promise<MicrophoneDevice[] | undefined> {
  const access = await ensureMicrophoneAccess('auto');
  if (access !== 'granted') throw new Error('Microphone permission not granted');
  // A recording may have begun while the user was answering. Opening a microphone is then avoided,
  // and undefined means that no new list was found.
  return signal.aborted || !isRecorderFree() ? undefined : listLabelledMicrophones(signal);
}

/** Searches for the microphones of this device. A new search cancels the previous one. */
export function createMicrophoneDetection() {
  const detection = createStore<Detection>(() => ({ detecting: false, failed: false }));
  let running = new AbortController();

  function cancel(): void {
    running.abort();
    // The list and the failure mark stay as they are; only the progress ends.
    detection.setState({ detecting: false });
  }

  async function detect({ withPermission = false } = {}): Promise<void> {
    running.abort();
    const { signal } = (running = new AbortController());
    detection.setState({ detecting: true, failed: false });
    try {
      // While the recorder is busy, even a search with permission falls back to plain listing,
      // which opens no microphone.
      const devices = await (withPermission && isRecorderFree()
        ? findWithPermission(signal)
        : listMicrophones(useMicrophoneSelectionStore.getState().selected));
      // Spreading undefined adds nothing, so the previous list survives a search that was given
      // up.
      if (!signal.aborted) detection.setState({ detecting: false, ...(devices && { devices }) });
    } catch (failure) {
      if (signal.aborted) return;
      console.error('[microphone-settings]', failure);
      detection.setState({ detecting: false, failed: true });
    }
  }

  return { detection, detect, cancel };
}
