import '#base/unbuilt.ts';
import type { Voiceprint } from './records.ts';

/** A voice that becomes a voiceprint, and whose it is. */
export interface VoiceprintEnrollmentInput {
  /** Absent for the microphone. */
  source_kind?: 'moment' | 'asset';
  moment_id?: number;
  speaker_id?: string;
  display_name?: string;
  subject?: 'self' | 'other';
  link_relation_id?: string;
  idempotency_key?: string;
}

interface EnrollmentOptions {
  /** The user records every sample, also where there is one already. */
  captureOnly?: boolean;
}

/** Asks the user for the samples of a new voiceprint. */
export async function requestVoiceprintEnrollment(
  _input: VoiceprintEnrollmentInput,
  _options?: EnrollmentOptions,
): Promise<{ voiceprint: Voiceprint; flowId?: string }> {
  throw new Error('Voiceprints cannot be enrolled yet');
}
