import { abortableDelay } from '#base/abortable.ts';
import { sendRecordingOfMoment } from '#features/upload/sending/sendNow.ts';
import { t } from '#i18n/texts.ts';
import { takeNewDetail } from '../store/applyMomentDetail.ts';
import { readDetail } from '../store/readDetail.ts';
import type { MomentStoreHandle } from '../store/storeHandle.ts';
import { showProcessingFailure } from './failureDiagnostics.ts';

const readAfter = [0, 500, 1000, 2000, 3000, 5000, 8000];

/** Whether the service processes a recording after its upload by itself (`follow`), or must be asked to (`process`). */
type NextStep = 'follow' | 'process';

async function recover(
  store: MomentStoreHandle,
  momentId: number,
  signal: AbortSignal,
): Promise<NextStep | undefined> {
  const outcome = await sendRecordingOfMoment(momentId, signal);
  if (!outcome) throw new Error(t('errors.recordingRecoveryUnavailable'));
  if (outcome !== 'SAVED') return undefined;
  for (const delay of readAfter) {
    await abortableDelay(delay, signal);
    const detail = await readDetail(momentId).catch(() => undefined);
    signal.throwIfAborted();
    if (!detail) continue;
    store.set((state) => takeNewDetail(state, detail));
    return detail.moment.status === 'failed' ? 'process' : 'follow';
  }
  throw new Error(t('errors.recordingRecoveryPending'));
}

/**
 * Uploads the recording of a moment that is still on this device. Resolves to the step that comes next, or to undefined
 * if the upload has not finished or was cancelled.
 */
export const recoverManagedRecording = (
  store: MomentStoreHandle,
  momentId: number,
): Promise<NextStep | undefined> =>
  store.work.during(momentId, new AbortController(), async (signal) => {
    const endJob = store.jobs.begin(momentId);
    try {
      return await recover(store, momentId, signal);
    } catch (failure) {
      if (signal.aborted) return undefined;
      store.set((state) => showProcessingFailure(state, momentId, failure));
      throw failure;
    } finally {
      endJob();
    }
  });
