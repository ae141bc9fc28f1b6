import { waitUnlessAborted } from '#base/abortable.ts';
import { t } from '#i18n/texts.ts';
import { recordingIdOf } from '../record/copiesAtHand.ts';
import { change, findRecoveryIdForMoment, loadCopy } from '../record/copiesOnDisk.ts';
import { confirmNewMomentRecordingRecovery } from '../record/changeCopy.ts';
import type { RecordingUploadRecoveryItem } from '../record/notices.ts';
import { type Delivery, deliverNow } from './deliver.ts';

type Outcome = Exclude<Delivery['outcome'], 'ASKS_USER'>;

/** Sends a copy whatever the service has said before, as somebody waits for it. Fails when something keeps it here. */
async function sendNow(recoveryId: string, signal?: AbortSignal): Promise<Outcome> {
  const copy = await loadCopy(recoveryId);
  // Another window has sent it.
  if (!copy) return 'SAVED';
  await change(copy, { lastError: undefined, nextTryAt: undefined });
  const { outcome, failure } = await waitUnlessAborted(deliverNow(recordingIdOf(copy)), signal);
  if (failure) throw failure;
  if (outcome === 'ASKS_USER') throw new Error(t('recordingRecovery.unavailable'));
  return outcome;
}

/** The user wants a copy in the cloud, or to know how far it is. Nothing where they have agreed to something else. */
export async function sendItem(item: RecordingUploadRecoveryItem): Promise<Outcome | undefined> {
  const copy = await loadCopy(item.recoveryId);
  if (copy?.partial && !item.partial) return undefined;
  if (copy && !(await confirmNewMomentRecordingRecovery(item.recoveryId))) return undefined;
  return sendNow(item.recoveryId);
}

/** Sends what a moment waits for. Nothing when there is no such thing here. */
export async function sendRecordingOfMoment(
  momentId: number,
  signal?: AbortSignal,
): Promise<Outcome | undefined> {
  const recoveryId = findRecoveryIdForMoment(momentId);
  return recoveryId && (await loadCopy(recoveryId)) ? sendNow(recoveryId, signal) : undefined;
}
