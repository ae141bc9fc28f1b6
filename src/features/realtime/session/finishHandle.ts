import type { ConferenceRecordingTarget } from '#features/recording/conference/target.ts';

/** Follows a stopped recording until the service has taken over its live transcript, or cannot. */
export interface RealtimeFinishHandle {
  conferenceTarget?: ConferenceRecordingTarget;
  /** Settles when the handle has ended. */
  wait(): Promise<void>;
  /** Ends the handle at once. */
  destroy(): void;
  /** The moment that the session created, as far as it is known. */
  momentId(): number | undefined;
  /** Whether the service goes on with the live transcript, so that the uploaded audio needs no processing of its own. */
  finalized(): boolean;
  transcriptPreview(): string;
}
