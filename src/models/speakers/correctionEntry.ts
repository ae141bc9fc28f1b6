import type { MomentSpeakerCorrection, SpeakerCorrectionRequest } from './corrections.ts';

/** A speaker correction that the user has requested, and its current state. */
export interface SpeakerCorrectionEntry {
  /** The run whose speaker map is corrected. */
  run_id: string;
  request: SpeakerCorrectionRequest;
  /** The latest state from the service. Undefined until the service has accepted the correction. */
  operation?: MomentSpeakerCorrection;
  /** The key of a retry to which the service has not responded yet. */
  retry_key?: string;
  /** Set when the service has refused the correction, and a retry would not help. */
  rejected?: boolean;
  /** The message for the user about the last failed call. */
  error?: string;
}

/** Corrections by the idempotency keys of their requests, in the order in which the user made them. */
export type SpeakerCorrectionEntries = Record<string, SpeakerCorrectionEntry>;

export function isSpeakerCorrectionRunning(operation?: MomentSpeakerCorrection): boolean {
  if (!operation) return true;
  const { status, compensation } = operation;
  return (
    status === 'queued' ||
    status === 'running' ||
    compensation.state === 'pending' ||
    compensation.state === 'running'
  );
}
