/*
 * Declares the props of a control that renders nothing, whichever microphone or pause state it is
 * given.
 */
import '#base/unbuilt.ts';
import type { MicrophoneDevice } from './devices.ts';

export interface ActiveMicrophoneControlProps {
  microphone?: MicrophoneDevice;
  paused: boolean;
  compact?: boolean;
}

/** Which microphone the recording hears. */
export const ActiveMicrophoneControl = (_props: ActiveMicrophoneControlProps): null => null;
