/**
 * Returns an id that is unique within the recording. The service's ids are only unique within a transcription session.
 */
export function realtimeSegmentID(sessionId: string, segmentId: string): string {
  const [session, segment] = [sessionId.trim(), segmentId.trim()];
  return session && segment ? `${session}:${segment}` : segment;
}
