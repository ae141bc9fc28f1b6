import type { MomentSpeakerCorrection, SpeakerCorrectionRequest } from './corrections.ts';

/** A correction that the user asked for, and what has become of it. */
export interface SpeakerCorrectionEntry {
  /** Of the speaker map that it changes. */
  run_id: string;
  request: SpeakerCorrectionRequest;
  /** What the service told last; absent until it has taken the correction. */
  operation?: MomentSpeakerCorrection;
  /** Of a second try that the service has not answered yet. */
  retry_key?: string;
  /** The service refused it for good. */
  rejected?: boolean;
  /** Why the last call failed, as the user reads it. */
  error?: string;
}

/** By the idempotency key of their request, in the order in which the user made them. */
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
