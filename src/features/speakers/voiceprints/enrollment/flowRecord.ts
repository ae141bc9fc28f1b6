import { isRecord } from '#base/isRecord.ts';
import { randomUuid } from '#base/random.ts';
import { storedRecord } from '#base/stored.ts';
import type { VoiceprintEnrollmentInput } from '../enrollmentInput.ts';
import type { VoiceprintEnrollmentCreateInput } from './calls.ts';
import { sessionKey } from './sessionKey.ts';

/** What a reload of the page must know to go on with a flow. */
export interface VoiceprintFlowRecord {
  /** Absent until the service has answered. */
  id?: string;
  /** What the flow was asked for with, so that a lost answer can be had again. */
  createInput?: VoiceprintEnrollmentCreateInput;
  commitKey?: string;
}

/** Keeps enrollments of different voices apart: by where the first sample is from, and whose voice it is said to be. */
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

export const storedFlowRecord = (kind: string, targetFeatureId: string) =>
  storedRecord(
    sessionKey('flow', `${kind}.${targetFeatureId || 'new'}`),
    (stored): VoiceprintFlowRecord => {
      const record: VoiceprintFlowRecord = isRecord(stored) ? stored : {};
      // The next new voice at the microphone is somebody else's, unless it is the user's own.
      const isSamePerson =
        targetFeatureId !== '' ||
        !kind.startsWith('recording') ||
        record.createInput?.subject === 'self';
      return isSamePerson ? record : {};
    },
  );

/** What a flow for this sample is asked for with. The same voice gets the same key, and with it the same flow. */
export function createInputFor(
  sample: VoiceprintEnrollmentInput,
  targetFeatureId: string,
  known?: VoiceprintEnrollmentCreateInput,
): VoiceprintEnrollmentCreateInput {
  const wanted = {
    targetFeatureId: targetFeatureId || (sample.merge_into_feature_id ?? ''),
    displayName: sample.display_name ?? '',
    subject: sample.subject,
    relationId: sample.link_relation_id ?? '',
  };
  const isSame =
    known?.targetFeatureId === wanted.targetFeatureId &&
    known.displayName === wanted.displayName &&
    known.subject === wanted.subject &&
    known.relationId === wanted.relationId;
  return { ...wanted, key: isSame ? known.key : randomUuid() };
}
