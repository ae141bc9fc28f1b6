import type { LocalParticipant } from 'livekit-client';
import { recordingAudioUnavailable } from '../mediaErrors.ts';
import { screenOptions } from '../openScreen.ts';
import type { ConferencePushPublisher } from '../push/pushPublisher.ts';

/** Turns the organizer's camera and shared screen on and off for the audience. */
export type SourceControls = Pick<
  ConferencePushPublisher,
  'setCameraEnabled' | 'setScreenShareEnabled'
>;

/** Whether the organizer has closed the browser's dialog without choosing a screen. */
const isDeclined = (failure: unknown): boolean =>
  failure instanceof Error && /^(NotAllowed|Abort)Error$/.test(failure.name);

/**
 * Hides camera and screen from the audience during a pause, or shows them again. They stay open, so that they are back
 * at once.
 */
export function hideVideos(
  { trackPublications }: Pick<LocalParticipant, 'trackPublications'>,
  isHidden: boolean,
): void {
  for (const publication of trackPublications.values()) {
    if (publication.source === 'microphone') continue;
    void (isHidden ? publication.pauseUpstream() : publication.resumeUpstream());
  }
}

/**
 * Sends the recorded sound to a room. Returns the functions that turn the organizer's camera and screen on and off
 * there.
 */
export async function sendInRoom(
  own: LocalParticipant,
  recording: MediaStream,
): Promise<SourceControls> {
  const { Track } = await import('livekit-client');
  const [recorded] = recording.getAudioTracks();
  if (recorded?.readyState !== 'live') throw new Error(recordingAudioUnavailable);
  // Send a clone, because the room stops the track when the organizer leaves. The recording must continue.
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
