import type { LocalParticipant } from 'livekit-client';
import { recordingAudioUnavailable } from '../mediaErrors.ts';
import { screenOptions } from '../openScreen.ts';
import type { ConferencePushPublisher } from '../push/pushPublisher.ts';

/** Turns on and off what the audience gets of an organizer. */
export type SourceControls = Pick<
  ConferencePushPublisher,
  'setCameraEnabled' | 'setScreenShareEnabled'
>;

/** The organizer has closed the browser's choice of screens. */
const isDeclined = (failure: unknown): boolean =>
  failure instanceof Error && /^(NotAllowed|Abort)Error$/.test(failure.name);

/** Lets a room hear what is recorded. Gives what turns the organizer's sources on and off there. */
export async function sendInRoom(
  own: LocalParticipant,
  recording: MediaStream,
): Promise<SourceControls> {
  const { Track } = await import('livekit-client');
  const [recorded] = recording.getAudioTracks();
  if (recorded?.readyState !== 'live') throw new Error(recordingAudioUnavailable);
  // Whoever leaves the room stops it, and the recording goes on.
  const clone = recorded.clone();
  try {
    await own.publishTrack(clone, { source: Track.Source.Microphone });
  } catch (failure) {
    clone.stop();
    throw failure;
  }

  return {
    setCameraEnabled: async (isOn) => void (await own.setCameraEnabled(isOn)),
    async setScreenShareEnabled(isOn) {
      try {
        await own.setScreenShareEnabled(isOn, { ...screenOptions, contentHint: 'detail' });
      } catch (failure) {
        if (!isOn || !isDeclined(failure)) throw failure;
      }
    },
  };
}
