import type { RealtimeRecordingSnapshot } from '#schema/vorlane/recording/v1/state_pb.ts';

/** Whether the service holds any audio of a recording. */
export function hasDurableAudio({ watermarks }: RealtimeRecordingSnapshot): boolean {
  const { sequence = 0n, mediaEndMs = 0n } = watermarks?.durableAudio ?? {};
  return sequence > 0n || mediaEndMs > 0n;
}
