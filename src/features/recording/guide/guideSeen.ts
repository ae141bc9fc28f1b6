import { storedText } from '#base/stored.ts';
import { recordingHostKind } from '#features/microphone/devices/recordingHost.ts';

const seen = (userId: string | number) =>
  storedText(`vorlane.recording_guide.1.${recordingHostKind()}.${userId}`);

/** Whether this user has completed the guide on this kind of device. */
export const isRecordingGuideSeen = (userId: string | number): boolean =>
  seen(userId).read() === '1';

export const rememberRecordingGuide = (userId: string | number): void => seen(userId).write('1');
