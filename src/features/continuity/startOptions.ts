import { create } from '#schema/runtime.ts';
import { RealtimeRecordingContextSchema } from '#schema/vorlane/recording/v1/context_pb.ts';
import type { RealtimeTranscribeClientMessage } from '#schema/vorlane/recording/v1/socket_pb.ts';
import type { ManagedRecordingContinuity } from './managedRecording.ts';

/** What binds a connection to this recording: part of every START. */
export function startOptionsOf({ id, generation, segment, kept }: ManagedRecordingContinuity) {
  const recordingContext = create(RealtimeRecordingContextSchema, {
    recording: { recordingId: id },
    protocolVersion: 1,
    generation,
    resume: generation > 0n,
    audioSegment: segment,
    requireDurableRecovery: kept.liveTranscriptionOnly,
    liveTranscriptionOnly: kept.liveTranscriptionOnly,
  });
  return { recordingContext, captureToken: kept.token };
}

/** Later connections begin with the same START. */
export function rememberStart(
  recording: ManagedRecordingContinuity,
  start: RealtimeTranscribeClientMessage,
): void {
  if (!recording.kept.start) recording.keep({ start });
}
