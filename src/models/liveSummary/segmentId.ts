/**
 * Returns an id that is unique within the recording. The service's ids of segments are only unique within a
 * transcription session, so the session's id is added.
 */
export function realtimeSegmentID(sessionId: string, segmentId: string): string {
  const [session, segment] = [sessionId.trim(), segmentId.trim()];
  return session && segment ? `${session}:${segment}` : segment;
}
