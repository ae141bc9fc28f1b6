/*
 * Builds voiceprints and adds samples to them. A voiceprint from newVoiceprint reaches enrol
 * unstored, while one that the caller got from the collection is already there; its feature id
 * tells the two cases apart. The history search receives the enlarged voiceprint, so its sample
 * count and content revision match what was stored.
 */
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  type RegisterVoiceprintRequest,
  VoiceprintRegistrationOutcome,
  VoiceprintRegistrationResultSchema,
} from '#schema/vorlane/voiceprint/v1/registration_pb.ts';
import {
  type Voiceprint,
  type VoiceprintSample,
  VoiceprintSchema,
  VoiceprintStatus,
} from '#schema/vorlane/voiceprint/v1/voiceprint_pb.ts';
import type { Store } from '../store.ts';
import { reconcileHistory } from './histories.ts';

type Identity = Pick<RegisterVoiceprintRequest, 'displayName' | 'subject' | 'linkRelationId'>;

/** Returns a voiceprint without samples. It isn't stored yet. */
export const newVoiceprint = (
  { state }: Store,
  { displayName, subject, linkRelationId }: Identity,
): Voiceprint =>
  create(VoiceprintSchema, {
    featureId: `voiceprint-${state.nextId('voiceprint')}`,
    displayName,
    subject,
    linkedRelationId: linkRelationId,
    status: VoiceprintStatus.ACTIVE,
    createdAt: timestampNow(),
  });

/** Returns the voiceprint with these samples in place of its current ones. */
export const withSamples = (voiceprint: Voiceprint, samples: VoiceprintSample[]): Voiceprint => ({
  ...voiceprint,
  samples,
  sampleCount: samples.length,
  contentRevision: (voiceprint.contentRevision ?? 0n) + 1n,
  updatedAt: timestampNow(),
});

/** Adds samples to a stored or new voiceprint, and stores it. */
export function enrol(
  store: Store,
  uid: number,
  voiceprint: Voiceprint,
  samples: VoiceprintSample[],
) {
  const { voiceprints } = store.collections;
  const { featureId } = voiceprint;
  const { MERGED, CREATED } = VoiceprintRegistrationOutcome;
  // This lookup must come before the put below. Afterwards the id would be found for a new
  // voiceprint too, and the outcome would be MERGED.
  const outcome = voiceprints.find(uid, featureId) ? MERGED : CREATED;
  // withSamples replaces the list, so the current samples are passed along with the new ones. One
  // stored and one new sample give a sampleCount of 2, and the content revision rises by 1 however
  // many are added.
  const enrolled = withSamples(voiceprint, [...voiceprint.samples, ...samples]);
  return create(VoiceprintRegistrationResultSchema, {
    voiceprint: voiceprints.put(uid, featureId, enrolled),
    outcome,
    historyReconciliation: reconcileHistory(store, uid, enrolled),
  });
}
