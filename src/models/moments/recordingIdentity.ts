/** What the moment of a recording is created from: set once at the start and handed through unchanged. */
export interface RecordingIdentity {
  title: string;
  /** ISO 8601. */
  occurredAt: string;
  timeZone: string;
  idempotencyKey: string;
}
