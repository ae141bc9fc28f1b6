/*
 * Opens the live transcription session for a take and decides what a failure means. A failure
 * either ends the start or leaves a recording without live text. In the second case the caller
 * gets undefined and goes on with the identity that it proposed.
 */
import { degradeRealtimeTranscription } from '#features/realtime/channel/giveUp.ts';
import { channel } from '#features/realtime/channel/channel.ts';
import { reportRealtimeChannel } from '#features/realtime/channel/report.ts';
import type { LoadedConferenceCheckpoint } from '#features/realtime/checkpoints/conferenceCheckpoint.ts';
import { PersonalRecordingContinuityError } from '#features/realtime/continue/failures.ts';
import {
  type OpenedRealtimeSession,
  openRealtimeSession,
} from '#features/realtime/session/openSession.ts';
import { hasRecoverableSegmentedRecordingMedia } from '#features/upload/segmented/device/media.ts';
import { errorCode } from '#transport/failures/errors.ts';
import { AudioContextStartError } from '#features/microphone/audio/context.ts';
import type { RecordingIdentity } from '#records/moments/recordingIdentity.ts';
import { markAudioIncomplete } from '#features/realtime/channel/incompleteAudio.ts';
import { assertGoesOn, type Take } from '../take/take.ts';

/** Prepares live transcription. A recording does without where it can: then there is nothing here. */
export async function prepareTranscription(
  take: Take,
  stream: MediaStream,
  identity: RecordingIdentity,
  checkpoint?: LoadedConferenceCheckpoint,
): Promise<OpenedRealtimeSession | undefined> {
  const { isCurrent, ownerId, conferenceTarget, startNew, stages, source, programStream } = take;
  try {
    // The `await` is needed: if the promise were returned directly, its rejection would bypass the
    // `catch` below.
    return await openRealtimeSession({
      stream,
      isCurrent,
      identity,
      ownerId,
      conferenceTarget,
      checkpoint,
      startNew,
      hasLocalMedia: hasRecoverableSegmentedRecordingMedia,
      onStage: stages.enter,
    });
  } catch (failure) {
    // If the take has ended meanwhile, this throws first, so its failure is neither reported nor
    // allowed to degrade the transcription.
    assertGoesOn(take);
    reportRealtimeChannel('prepare_failed', {
      source,
      audio_context_state: channel.audio.context?.state,
      cause_name: (failure as Error).name,
      cause_code: errorCode(failure),
    });
    // For example, a plain microphone recording goes on after a network error, but the same error
    // ends a start that has a `programStream`.
    const isNeeded =
      programStream !== undefined ||
      failure instanceof PersonalRecordingContinuityError ||
      failure instanceof AudioContextStartError;
    if (isNeeded) throw failure;
    // Reached only if the recording goes on without the session.
    markAudioIncomplete();
    degradeRealtimeTranscription();
    return undefined;
  }
}
