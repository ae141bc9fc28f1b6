import { create } from '#schema/runtime.ts';
import { RealtimeRecordingContextSchema } from '#schema/vorlane/recording/v1/context_pb.ts';
import type { RealtimeTranscribeClientMessage } from '#schema/vorlane/recording/v1/socket_pb.ts';
import type { ManagedRecording } from './managedRecording.ts';

/** Returns the fields that connect a socket with this recording. Every START message contains them. */
export function startOptionsOf({ id, generation, segment, kept }: ManagedRecording) {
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

/** Stores the first START message, because later connections repeat it. */
export function rememberStart(
  managed: ManagedRecording,
  start: RealtimeTranscribeClientMessage,
): void {
  if (!managed.kept.start) managed.keep({ start });
}
