import { momentsApi } from '#records/moments/api.ts';
import { type MomentAsset, momentSourceFromAsset } from '#records/moments/moment.ts';
import { assetSourceIdempotencyKey } from '#transport/calls/requestValues.ts';
import type { FallbackMoment } from './recovery/records.ts';

/** Makes the moment of a recording that belongs to none yet, and gives its id. Asked again, it is the same moment. */
export async function createRecordedMoment({
  title,
  occurredAt,
  timeZone,
  idempotencyKey,
}: FallbackMoment): Promise<number> {
  const moment = await momentsApi.createMoment({
    title,
    type: 'conversation',
    occurred_at: occurredAt,
    time_zone: timeZone,
    idempotency_key: idempotencyKey,
  });
  return moment.id;
}

/** Puts the uploaded audio into its moment. Where the live transcript is whole, the service makes no other. */
export const addRecordedAudio = (
  momentId: number,
  asset: MomentAsset,
  realtimeFinalized = false,
): Promise<unknown> =>
  momentsApi.addMomentSource(
    momentId,
    momentSourceFromAsset(asset),
    assetSourceIdempotencyKey(momentId, asset.id),
    !realtimeFinalized,
  );
