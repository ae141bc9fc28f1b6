import { summaryRunsApi } from '#features/summary/runs/api.ts';
import { findRecordingOfMoment } from '#features/upload/copies/copyCache.ts';
import { t } from '#i18n/texts.ts';
import { momentsApi } from '#models/moments/api.ts';
import { isTextSourcedDetail } from '#models/moments/textSource.ts';
import { loadSummaryDetailLevel } from '#models/summary/detailLevel.ts';
import type { SummaryRun } from '#models/summary/run.ts';
import { knownMoment, openDetail } from '../store/state.ts';
import type { MomentStoreHandle } from '../store/storeHandle.ts';
import { momentProcessingApi } from './api.ts';
import { processingErrorToError } from './processingErrorToError.ts';
import type { ProcessingIntent } from './processingJobs.ts';
import { recoverManagedRecording } from './recoverRecording.ts';
import { hasNewRun, runProcessing } from './runProcessing.ts';
import { watchRecordedMoment } from './watchRecordedMoment.ts';

/** Whether the user has edited the text of the moment, and `revision` is the newest revision. */
function isRewritten({ get }: MomentStoreHandle, momentId: number, revision?: number): boolean {
  const open = openDetail(get(), momentId);
  const transcript = open?.editable_transcript;
  if (!open || !transcript?.segments.length || !transcript.user_edited) return false;
  return transcript.revision === revision && isTextSourcedDetail(open);
}

function startProcessing(
  store: MomentStoreHandle,
  momentId: number,
  intent: ProcessingIntent,
  request: () => Promise<SummaryRun>,
): Promise<boolean> {
  const { processing } = store;
  const run = (control: AbortController) => runProcessing(store, momentId, request, control);
  if (intent.kind === 'process' || !isRewritten(store, momentId, intent.revision))
    return processing.run(momentId, intent, run);
  return processing.runAnew(momentId, intent, (control) => {
    // The open page may still follow the processing of the older text, so stop that.
    if (store.openPage?.momentId === momentId) store.openPage.control.abort();
    return run(control);
  });
}

/** Waits for the summary after the upload of a recording. The service has already started the processing. */
async function followToSummary(store: MomentStoreHandle, momentId: number): Promise<boolean> {
  const detail = await watchRecordedMoment(store, momentId, '');
  if (detail?.moment.status === 'failed')
    throw processingErrorToError(detail.moment.processing_error, t('errors.summaryFailed'));
  return detail?.moment.status === 'done';
}

/** Returns a newer run that another device has started, if this page shows no summary or a failure. */
async function findLaterRun(
  { get }: MomentStoreHandle,
  id: number,
): Promise<SummaryRun | undefined> {
  const shown = knownMoment(get(), id);
  const isMissing = openDetail(get(), id)?.summary_document === null;
  if (!isMissing && shown?.status !== 'failed') return undefined;
  const now = await momentsApi.getMoment(id);
  const { status, summary_run_id: runId } = now.moment;
  const isLater = runId && status !== 'failed' && hasNewRun(now, shown);
  return isLater ? summaryRunsApi.getSummaryRun(runId) : undefined;
}

/**
 * Lets the service transcribe and summarise a moment. If its recording is still on this device, the recording is
 * uploaded first. Resolves to false if there is no new summary yet.
 */
export async function processMoment(store: MomentStoreHandle, momentId: number): Promise<boolean> {
  const { work, session, get } = store;
  if (work.deleted.has(momentId)) return false;
  const isOnDevice = findRecordingOfMoment(momentId) !== undefined;
  const nextStep = isOnDevice ? await recoverManagedRecording(store, momentId) : 'process';
  if (nextStep === 'follow') return followToSummary(store, momentId);
  if (nextStep === undefined || session.aborted) return false;
  const revision = openDetail(get(), momentId)?.editable_transcript?.revision;
  const process = async () =>
    (await findLaterRun(store, momentId)) ??
    momentProcessingApi.processMoment(momentId, loadSummaryDetailLevel());
  return startProcessing(store, momentId, { kind: 'process', revision }, process);
}

/**
 * Creates a new summary from a revision of the transcript. Without a valid revision, the whole moment is processed
 * again.
 */
export async function regenerateMomentSummary(
  store: MomentStoreHandle,
  momentId: number,
  revision: number,
): Promise<boolean> {
  const moment = knownMoment(store.get(), momentId);
  const isEdited = moment?.transcript_user_edited && moment.transcript_revision > 0;
  const hasRevision = Number.isSafeInteger(revision) && revision > 0;
  if (!hasRevision || (moment?.status === 'failed' && !isEdited))
    return processMoment(store, momentId);
  if (store.work.deleted.has(momentId)) return false;
  return startProcessing(store, momentId, { kind: 'regenerate', revision }, () =>
    momentProcessingApi.regenerateMomentSummary(momentId, revision, loadSummaryDetailLevel()),
  );
}
