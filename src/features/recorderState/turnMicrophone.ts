import { currentTake } from './currentTake.ts';
import { writeRecorder } from './recorderStore.ts';

const microphoneSwitch = () => currentTake()?.sound?.inputs.muteMicrophone;

/** Whether the current recording has a microphone that can be turned off while other sound is still recorded. */
export const canTurnMicrophone = (): boolean => microphoneSwitch() !== undefined;

/** Turns the microphone on or off, for the recording and for its audience. */
export function turnMicrophone(isOn: boolean): void {
  const mute = microphoneSwitch();
  mute?.(!isOn);
  writeRecorder({ isMicrophoneOff: !isOn && mute !== undefined });
}
