import { createListeners } from '#base/listeners.ts';
import { momentsApi } from '#models/moments/api.ts';
import { isMomentGone } from '#models/moments/isMomentGone.ts';
import { type MomentAsset, momentSourceFromAsset } from '#models/moments/moment.ts';
import { momentAssetsApi } from '#models/assets/api.ts';
import { t } from '#i18n/texts.ts';
import { assetSourceIdempotencyKey } from '#transport/calls/requestValues.ts';
import { isIdempotencyConflict, isNotFoundError } from '#transport/failures/errors.ts';
import { PermanentUploadError } from '#models/assets/uploadErrors.ts';
import type { FallbackMoment } from '../copies/copy.ts';
import { mayPassLater } from '../service/retryable.ts';

const recordedMoments = createListeners<[momentId: number, recordingKey: string]>();

/** Tells what has become of a recording that had no moment, also of one that an earlier page has left. Returns what ends it. */
export const onRecordedMoment = recordedMoments.add;

/** The moment that the audio was recorded for has been deleted. */
export class MomentGoneError extends PermanentUploadError {
  override name = 'MomentGoneError';

  constructor(cause: unknown) {
    super(t('recordingRecovery.attachmentUnavailable'), { cause });
  }
}

/** Whether the service has made the moment before, and it was deleted since. An import then has another file than that had. */
const wasMadeInVain = (failure: unknown): boolean =>
  isNotFoundError(failure) || isIdempotencyConflict(failure);

/**
 * Makes the moment of a recording that belongs to none yet, and gives its id. Asked again, it is the same moment. `asset`:
 * the file that it is made of from the beginning. Fails with a `MomentGoneError` when that moment was deleted.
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
    throw wasMadeInVain(failure) ? new MomentGoneError(failure) : failure;
  });
  recordedMoments.tell(moment.id, idempotencyKey);
  return moment.id;
}

/** Who does not know whether the sound is there would add it twice. */
function askLater(failure: unknown): undefined {
  if (mayPassLater(failure)) throw failure;
}

/**
 * Whether the moment has the recording already, or more of it: the page that sent it may be gone, or the disk have been too
 * full to note it. Fails while the service cannot tell.
 */
export async function isInMoment(
  momentId: number,
  { name, size }: { name: string; size: number },
): Promise<boolean> {
  const { sources = [] } = (await momentsApi.getMoment(momentId).catch(askLater)) ?? {};
  const asLong = sources.filter(({ size_bytes = 0, asset_id }) => size_bytes >= size && asset_id);
  // Another part of the same recording may be as long, but it began at another time, which the name tells.
  const names = asLong.map(async ({ asset_id }) => {
    const download = await momentAssetsApi.getMomentAssetDownload(asset_id!).catch(askLater);
    return download?.asset.filename;
  });
  return (await Promise.all(names)).includes(name);
}

/**
 * Puts the uploaded audio into its moment. Where the live transcript is whole, the service makes no other. Fails with a
 * `MomentGoneError` when there is no such moment any more.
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
