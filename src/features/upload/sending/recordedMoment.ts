import { createListeners } from '#base/listeners.ts';
import { t } from '#i18n/texts.ts';
import { momentAssetsApi } from '#models/assets/api.ts';
import { PermanentUploadError } from '#models/assets/uploadErrors.ts';
import { momentsApi } from '#models/moments/api.ts';
import { isMomentGone } from '#models/moments/isMomentGone.ts';
import { type MomentAsset, momentSourceFromAsset } from '#models/moments/moment.ts';
import { assetSourceIdempotencyKey } from '#transport/calls/requestValues.ts';
import { isIdempotencyConflict, isNotFoundError } from '#transport/failures/errors.ts';
import type { FallbackMoment } from '../copies/copy.ts';
import { mayPassLater } from '../service/retryable.ts';

const recordedMoments = createListeners<[momentId: number, recordingKey: string]>();

/** Calls the listener when a moment has been created for a recording. Returns a function that removes the listener. */
export const onRecordedMoment = recordedMoments.add;

/** Thrown if the moment of a recording has been deleted. */
export class MomentGoneError extends PermanentUploadError {
  override name = 'MomentGoneError';

  constructor(cause: unknown) {
    super(t('recordingRecovery.attachmentUnavailable'), { cause });
  }
}

/** Whether a new key is needed, because the moment was deleted or the key belongs to another request. */
const needsNewKey = (failure: unknown): boolean =>
  isNotFoundError(failure) || isIdempotencyConflict(failure);

/**
 * Creates the moment of a recording, and returns its id. The same `idempotencyKey` always gives the same moment. Throws
 * a `MomentGoneError` if the moment has been deleted.
 */
export async function createRecordedMoment(
  { title, occurredAt, timeZone, type = 'conversation', knowledge, idempotencyKey }: FallbackMoment,
  asset?: MomentAsset,
): Promise<number> {
  const making = momentsApi.createMoment({
    title,
    type,
    occurred_at: occurredAt,
    time_zone: timeZone,
    idempotency_key: idempotencyKey,
    sources: asset && [momentSourceFromAsset(asset)],
    knowledge,
  });
  const moment = await making.catch((failure: unknown) => {
    throw needsNewKey(failure) ? new MomentGoneError(failure) : failure;
  });
  recordedMoments.tell(moment.id, idempotencyKey);
  return moment.id;
}

/** Throws temporary failures again. To treat them as "not found" would add the sound a second time. */
function throwIfTemporary(failure: unknown): undefined {
  if (mayPassLater(failure)) throw failure;
}

/** Whether the moment already has this recording, or a longer version of it. Throws if the service can't answer now. */
export async function isInMoment(
  momentId: number,
  { name, size }: { name: string; size: number },
): Promise<boolean> {
  const { sources = [] } = (await momentsApi.getMoment(momentId).catch(throwIfTemporary)) ?? {};
  const asLong = sources.filter(({ size_bytes = 0, asset_id }) => size_bytes >= size && asset_id);
  // Compare the names, too, because another part of the recording may have the same size.
  const names = asLong.map(async ({ asset_id }) => {
    const download = await momentAssetsApi
      .getMomentAssetDownload(asset_id!)
      .catch(throwIfTemporary);
    return download?.asset.filename;
  });
  return (await Promise.all(names)).includes(name);
}

/**
 * Adds the uploaded audio to its moment. With `realtimeFinalized`, the service creates no new transcript. Throws a
 * `MomentGoneError` if the moment has been deleted.
 */
export async function addRecordedAudio(
  momentId: number,
  asset: MomentAsset,
  realtimeFinalized = false,
): Promise<void> {
  const source = momentSourceFromAsset(asset);
  const key = assetSourceIdempotencyKey(momentId, asset.id);
  try {
    await momentsApi.addMomentSource(momentId, source, key, !realtimeFinalized);
  } catch (failure) {
    if (!isNotFoundError(failure) || !(await isMomentGone(momentId))) throw failure;
    throw new MomentGoneError(failure);
  }
}
