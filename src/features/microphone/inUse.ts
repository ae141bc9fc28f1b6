import { create } from 'zustand';
import type { MicrophoneDevice } from './devices/devices.ts';

interface MicrophoneUse {
  busy: boolean;
  microphone?: MicrophoneDevice;
}

/**
 * Whether a recording is running, and with which microphone. The recorder sets this, so that the user can't change the
 * microphone during a recording.
 */
export const useMicrophoneUse = create<MicrophoneUse>(() => ({ busy: false }));
