/** Ids of segments hold within a transcription session; with the session's own id they hold within the recording. */
export function realtimeSegmentID(sessionId: string, segmentId: string): string {
  const [session, segment] = [sessionId.trim(), segmentId.trim()];
  return session && segment ? `${session}:${segment}` : segment;
}
