import { withSoftTimeout } from '#base/withSoftTimeout.ts';
import { UserFacingError } from '#features/microphone/userFacingError.ts';
import { showFinishError, showSound } from '#features/recorderState/changes.ts';
import { endLocalCommit } from '#features/recorderState/localCommits.ts';
import {
  claimLocalRecordingForFinish,
  useRecordingUploadJobStore,
} from '#features/upload/desktop/uploadJobStore.ts';
import { t } from '#i18n/texts.ts';
import { isMomentGone } from '#models/moments/isMomentGone.ts';
import { accessTokenUserId } from '#transport/session/tokens.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { finalizeDesktopLocalRecording } from '../lifecycle/localFinalizations.ts';
import type { FolderFile } from '../take/folderFile.ts';
import { type RecordingFinish, markRecordingSaved } from './recordingFinish.ts';

/** If the service doesn't answer within this time, the recording counts as saved. */
const patienceMs = 3000;

/**
 * Shows why a recording could not be saved. The shell's own messages are not written for users, so they are replaced.
 */
function showFailure(failure: unknown, signal: AbortSignal): void {
  const isSpoken = failure instanceof UserFacingError;
  const finishError = isSpoken ? failure.message : t('errors.saveRecordingFailed');
  if (!signal.aborted) showFinishError(finishError);
}

/** Completes the file in the user's folder. */
async function completeFile(
  { take, transcription, signal, durationSec, commit }: RecordingFinish,
  folderFile: FolderFile,
): Promise<void> {
  const { title, occurredAt, idempotencyKey } = take.identity;
  const metadata = {
    title,
    occurredAt,
    idempotencyKey,
    durationSec: durationSec || undefined,
    sourceText: transcription.transcriptPreview() || undefined,
    managedMomentId: transcription.momentId(),
  };
  const file = await finalizeDesktopLocalRecording(folderFile, metadata, {
    capturedBytes: take.copies.capturedBytes,
    onError: (failure) => showFailure(failure, signal),
  });
  // The sound is on the disk now, so the browser needn't ask before it closes the page.
  endLocalCommit(commit);
  if (!file) throw new UserFacingError(t('errors.noAudioCaptured'));
}

/** Completes the file. After `release`, an upload job adds its sound to the moment. */
async function save(
  finish: RecordingFinish,
  folderFile: FolderFile,
  release: () => Promise<void>,
): Promise<void> {
  const { take, transcription, signal } = finish;
  await completeFile(finish, folderFile);
  signal.throwIfAborted();
  const momentId = transcription.momentId();
  // If the disk refuses this, the recording can still be uploaded.
  if (momentId !== undefined)
    await folderFile.store
      .setManagedMoment(folderFile.id, momentId, transcription.finalized())
      .catch(reportUnexpectedError);
  await release();
  signal.throwIfAborted();
  // The recording may have begun before anybody was signed in. If so, it belongs to the user who is signed in now.
  const ownerId = take.request.ownerId ?? accessTokenUserId() ?? '';
  await useRecordingUploadJobStore.getState().hydrate(String(ownerId));
  if (momentId === undefined) return;
  // If the moment was deleted elsewhere, the sound stays on this device until the user decides about it.
  if (await withSoftTimeout(isMomentGone(momentId), patienceMs))
    throw new UserFacingError(t('recordingRecovery.attachmentUnavailable'));
  markRecordingSaved(momentId, finish);
  // The sound is safe in the user's folder, so don't wait for the upload.
  showSound({ momentId });
}

export async function saveOnDesktop(
  finish: RecordingFinish,
  folderFile: FolderFile,
): Promise<void> {
  // Keep the upload job from starting before the file is complete.
  const release = claimLocalRecordingForFinish(folderFile.id);
  try {
    await save(finish, folderFile, release);
  } catch (failure) {
    showFailure(failure, finish.signal);
  } finally {
    await release();
  }
}
