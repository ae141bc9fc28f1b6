/*
 * Builds voiceprints and adds samples to them. `enrol` takes a stored or a new voiceprint, puts
 * the samples in with `withSamples`, stores it, and queues a search of the history for it.
 * `withSamples` and `newVoiceprint` only return objects, so their callers have to store the
 * result. Changes to samples should go through `withSamples`, which keeps the count, the revision
 * and the time of change in step with the list.
 */
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  type VoiceprintHistoryReconciliation,
  VoiceprintHistoryReconciliationSchema,
  VoiceprintHistoryReconciliationStage,
} from '#schema/vorlane/voiceprint/v1/reconciliation_pb.ts';
import {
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
import { historiesOf } from './histories.ts';

type Identity = Pick<Voiceprint, 'displayName' | 'subject' | 'linkedRelationId'>;

/** Returns the voiceprint with these samples in place of its current ones. */
export const withSamples = (voiceprint: Voiceprint, samples: VoiceprintSample[]): Voiceprint => ({
  ...voiceprint,
  samples,
  sampleCount: samples.length,
  contentRevision: (voiceprint.contentRevision ?? 0n) + 1n,
  updatedAt: timestampNow(),
});

/**
 * Uses up an id, but stores nothing. The voiceprint has no content revision yet, which
 * `withSamples` counts as 0, so its first samples make it revision 1.
 */
export function newVoiceprint(
  { state }: Store,
  { displayName, subject, linkedRelationId }: Identity,
) {
  const featureId = `voiceprint-${state.nextId('voiceprint')}`;
  const about = { featureId, displayName, subject, linkedRelationId };
  const status = VoiceprintStatus.ACTIVE;
  return create(VoiceprintSchema, { ...about, status, createdAt: timestampNow() });
}

/**
 * Starts a search for the voice in all earlier recordings. The search finds nothing, because this service can't
 * recognise voices.
 */
export function reconcileHistory(
  store: Store,
  uid: number,
  { featureId, ...voiceprint }: Voiceprint,
) {
  const reconciliationId = `reconciliation-${store.state.nextId('reconciliation')}`;
  // The count and the revision are copied, so they describe the voiceprint at the time of the
  // request, even if it changes later.
  const history: VoiceprintHistoryReconciliation = create(VoiceprintHistoryReconciliationSchema, {
    reconciliationId,
    featureId,
    sampleCount: voiceprint.sampleCount,
    contentRevision: voiceprint.contentRevision,
    stage: VoiceprintHistoryReconciliationStage.QUEUED,
    totalSessions: store.collections.moments.ids(uid).length,
    createdAt: timestampNow(),
  });
  return historiesOf(store).put(uid, reconciliationId, history);
}

/** Adds samples to a voiceprint. Creates a new voiceprint if `targetId` is empty. */
export function enrol(
  store: Store,
  uid: number,
  targetId: string,
  identity: Identity,
  samples: VoiceprintSample[],
) {
  const { voiceprints } = store.collections;
  // An unknown `targetId` throws here, before anything is stored.
  const before = targetId ? voiceprints.get(uid, targetId) : newVoiceprint(store, identity);
  // New samples go after the existing ones. Two existing samples and one new one give a count of 3
  // and raise the revision by one.
  const voiceprint = withSamples(before, [...before.samples, ...samples]);
  const { MERGED, CREATED } = VoiceprintRegistrationOutcome;
  return create(VoiceprintRegistrationResultSchema, {
    voiceprint: voiceprints.put(uid, voiceprint.featureId, voiceprint),
    outcome: targetId ? MERGED : CREATED,
    historyReconciliation: reconcileHistory(store, uid, voiceprint),
  });
}
