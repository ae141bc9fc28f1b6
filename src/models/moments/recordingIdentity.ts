/**
 * The data with which the moment of a recording is created. This data never changes, so that each attempt creates the
 * same moment.
 */
export interface RecordingIdentity {
  title: string;
  /** ISO 8601. */
  occurredAt: string;
  timeZone: string;
  idempotencyKey: string;
}
