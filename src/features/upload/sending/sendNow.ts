import { waitUnlessAborted } from '#base/abortable.ts';
import { t } from '#i18n/texts.ts';
import type { Copy } from '../copies/copy.ts';
import { findRecordingOfMoment, inMemory, keepInMemory } from '../copies/copyCache.ts';
import { recordings } from '../copies/copyStore.ts';
import type { RecordingUploadRecoveryItem } from '../copies/notices.ts';
import { goesInPieces, inPiecesAgain } from '../copies/uploadStrategy.ts';
import { lostSoundIds } from './addToMoment.ts';
import { deliverNow } from './deliver.ts';
import type { Delivery } from './uploadSteps.ts';

type Outcome = Exclude<Delivery['outcome'], 'ASKS_USER'>;

/**
 * Uploads a recording at the user's request, even if the service has refused it before. Throws if the recording can't
 * be uploaded now.
 */
async function sendNow(
  localId: string,
  agreed: Partial<Copy> = {},
  signal?: AbortSignal,
): Promise<Outcome> {
  await recordings.change(localId, (copy) => ({
    ...agreed,
    // A refused recording is uploaded again only without its error. Pieces are uploaded in spite of an error.
    error: goesInPieces(copy) ? copy.error : undefined,
    ...inPiecesAgain(copy),
  }));
  lostSoundIds().delete(localId);
  const { outcome, failure } = await waitUnlessAborted(deliverNow(localId), signal);
  if (failure) throw failure;
  if (outcome === 'ASKS_USER') throw new Error(t('recordingRecovery.unavailable'));
  return outcome;
}

/**
 * Uploads a recording from the queue. Returns undefined if another window has uploaded or deleted the recording,
 * or if this page is already uploading it at the user's request.
 */
export async function sendItem(item: RecordingUploadRecoveryItem): Promise<Outcome | undefined> {
  const copy = await recordings.get(item.id);
  if (!copy || inMemory(item.id).isRetried) return undefined;
  keepInMemory(item.id, { isRetried: true });
  try {
    const agreed = item.requiresNewMomentConfirmation ? { newMomentConfirmed: true } : {};
    return await sendNow(item.id, agreed);
  } finally {
    keepInMemory(item.id, { isRetried: undefined });
  }
}

/** Uploads the recording that a moment is waiting for. Returns undefined if this device doesn't have the recording. */
export async function sendRecordingOfMoment(
  momentId: number,
  signal?: AbortSignal,
): Promise<Outcome | undefined> {
  const localId = findRecordingOfMoment(momentId);
  const isHere = localId !== undefined && (await recordings.get(localId)) !== undefined;
  return isHere ? sendNow(localId, {}, signal) : undefined;
}
