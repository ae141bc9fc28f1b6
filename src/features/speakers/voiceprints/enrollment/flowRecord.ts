import { isRecord } from '#base/isRecord.ts';
import { randomUuid } from '#base/random.ts';
import { storedRecord } from '#base/stored.ts';
import type { VoiceprintEnrollmentInput } from '../enrollmentInput.ts';
import type { VoiceprintEnrollmentCreateInput } from './calls.ts';
import { sessionKey } from './sessionKey.ts';

/** Stored data with which a page can continue an enrollment after a reload. */
export interface VoiceprintFlowRecord {
  /** Undefined until the service has responded. */
  id?: string;
  /**
   * The request that started the enrollment. If the response was lost, the same request returns the same enrollment.
   */
  createInput?: VoiceprintEnrollmentCreateInput;
  commitKey?: string;
}

/** Returns a key that keeps the stored enrollments of different voices apart. */
export function enrollmentKind(
  sample?: VoiceprintEnrollmentInput,
  recorded: VoiceprintEnrollmentInput['subject'] = 'self',
): string {
  if (!sample) return recorded === 'self' ? 'recording' : 'recording.other';
  const { display_name = null, subject = null, link_relation_id = null } = sample;
  const identity = encodeURIComponent(JSON.stringify([display_name, subject, link_relation_id]));
  switch (sample.source_kind) {
    case 'moment':
      return `moment.${sample.moment_id}.${sample.speaker_id}.${identity}`;
    case 'asset':
      return `asset.${sample.asset_id}.${identity}`;
    default:
      return `recording.${identity}`;
  }
}

/** Whether the user records the samples. Otherwise, the voice comes from a moment or a file. */
const isRecording = (kind: string): boolean => kind.startsWith('recording');

export const storedFlowRecord = (kind: string, targetFeatureId: string) =>
  storedRecord(
    sessionKey('flow', `${kind}.${targetFeatureId || 'new'}`),
    (stored): VoiceprintFlowRecord => {
      const record: VoiceprintFlowRecord = isRecord(stored) ? stored : {};
      // An enrollment of another person isn't continued, because the next recording may be of somebody else.
      const isSamePerson =
        targetFeatureId !== '' || !isRecording(kind) || record.createInput?.subject === 'self';
      return isSamePerson ? record : {};
    },
  );

/**
 * Returns the request that starts an enrollment. For the same voice as in `existing`, the request has the same key, so
 * that no second enrollment is created.
 */
export function createInputFor(
  sample: VoiceprintEnrollmentInput,
  targetFeatureId: string,
  existing?: VoiceprintEnrollmentCreateInput,
): VoiceprintEnrollmentCreateInput {
  const wanted = {
    targetFeatureId: targetFeatureId || (sample.merge_into_feature_id ?? ''),
    displayName: sample.display_name ?? '',
    subject: sample.subject,
    relationId: sample.link_relation_id ?? '',
  };
  const isSame =
    existing?.targetFeatureId === wanted.targetFeatureId &&
    existing.displayName === wanted.displayName &&
    existing.subject === wanted.subject &&
    existing.relationId === wanted.relationId;
  return { ...wanted, key: isSame ? existing.key : randomUuid() };
}
