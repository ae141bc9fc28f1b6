import { showMicrophoneOff } from '#features/recorder/changes.ts';
import { currentTake } from '#features/recorder/currentTake.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { keepSources } from './keptSources.ts';

const microphoneSwitch = () => currentTake()?.sound?.inputs.muteMicrophone;

/** Whether the recording under way has a microphone that can be turned off alone. */
export const canTurnMicrophone = (): boolean => microphoneSwitch() !== undefined;

/** Turns the microphone on or off where it is heard: for the audience and for the recording alike, on every page. */
export function turnMicrophone(isOn: boolean): void {
  microphoneSwitch()?.(!isOn);
  showMicrophoneOff(!isOn);
  keepSources({ isMuted: !isOn }, useRecorderStore.getState().conferenceTarget?.broadcast_id);
}
