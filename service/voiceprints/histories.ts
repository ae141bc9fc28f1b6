import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  GetVoiceprintHistoryReconciliationResponseSchema,
  VoiceprintHistoryReconciliationSchema,
  VoiceprintHistoryReconciliationStage,
} from '#schema/vorlane/voiceprint/v1/reconciliation_pb.ts';
import type { Voiceprint } from '#schema/vorlane/voiceprint/v1/voiceprint_pb.ts';
import type { Controller } from '../controller.ts';
import { Collection } from '../core/collection.ts';
import { reply } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { Store } from '../store.ts';

const { QUEUED, SCANNING, COMPLETED } = VoiceprintHistoryReconciliationStage;

const historiesOf = ({ state }: Store) =>
  new Collection(state, 'voiceprint_reconciliation', VoiceprintHistoryReconciliationSchema);

/**
 * Starts a search for the voice in all earlier recordings. The search finds nothing, because this service can't
 * recognise voices.
 */
export function reconcileHistory(
  store: Store,
  uid: number,
  { featureId, sampleCount, contentRevision }: Voiceprint,
) {
  const reconciliationId = `reconciliation-${store.state.nextId('reconciliation')}`;
  const history = create(VoiceprintHistoryReconciliationSchema, {
    reconciliationId,
    featureId,
    sampleCount,
    contentRevision,
    stage: QUEUED,
    totalSessions: store.collections.moments.ids(uid).length,
    createdAt: timestampNow(),
  });
  return historiesOf(store).put(uid, reconciliationId, history);
}

/**
 * Handles requests for the state of a search for a voice in earlier recordings. The search is completed at the second
 * request, and finds nothing.
 */
export const histories: Controller = (context) => {
  const collection = historiesOf(context);

  function proceed({ uid, params }: ApiRequest) {
    const history = collection.get(uid, params.id!);
    const stage = history.stage === QUEUED ? SCANNING : COMPLETED;
    const finishedAt = stage === COMPLETED ? timestampNow() : undefined;
    const reconciliation = { ...history, stage, updatedAt: timestampNow(), finishedAt };
    collection.put(uid, params.id!, reconciliation);
    return reply(GetVoiceprintHistoryReconciliationResponseSchema, { reconciliation });
  }

  return { calls: [['GET', '/voiceprint-history-reconciliations/{id}', 'user', proceed]] };
};
