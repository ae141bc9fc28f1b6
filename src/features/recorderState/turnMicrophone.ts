import { writeRecorder } from './recorderStore.ts';
import { currentTake } from './currentTake.ts';

const microphoneSwitch = () => currentTake()?.sound?.inputs.muteMicrophone;

/** Whether the recording under way has a microphone that can be turned off alone. */
export const canTurnMicrophone = (): boolean => microphoneSwitch() !== undefined;

/** Turns the microphone on or off where it is heard: for the audience and for the recording alike, on every page. */
export function turnMicrophone(isOn: boolean): void {
  const mute = microphoneSwitch();
  mute?.(!isOn);
  writeRecorder({ isMicrophoneOff: !isOn && mute !== undefined });
}
