import { create } from 'zustand';
import type { MicrophoneDevice } from './devices/devices.ts';

interface MicrophoneUse {
  busy: boolean;
  microphone?: MicrophoneDevice;
}

/** Whether a recording runs, and what it hears with. The recorder tells it: nobody changes the microphone under one. */
export const useMicrophoneUse = create<MicrophoneUse>(() => ({ busy: false }));
