import type { TranscribeAudioProgress } from '#schema/vorlane/recording/v1/socket_pb.ts';
import { pcmBytesForSeconds } from '../audio/pcm.ts';
import { channel } from '../channel/channel.ts';

/** What stays of the acknowledged audio, for the overlap with which a new socket begins. */
const keptSeconds = 2;

/** Lets go of audio that the service has. Tells whether it has more than before. */
export function acceptAudioAcknowledgement({
  acknowledgedSequence,
  acceptedAudioMs,
}: TranscribeAudioProgress): boolean {
  const { counters, progress, recentAudio, sampleRate } = channel;
  const acceptedMs = Number(acceptedAudioMs);
  const isSound = Number.isSafeInteger(acceptedMs) && acceptedMs >= progress.acceptedAudioMs;
  if (acknowledgedSequence <= counters.acknowledgedSequence || !isSound) return false;
  counters.acknowledgedSequence = acknowledgedSequence;
  progress.observe('audio', acceptedMs, Date.now());
  recentAudio.acknowledgeThrough(acknowledgedSequence, pcmBytesForSeconds(sampleRate, keptSeconds));
  return true;
}
