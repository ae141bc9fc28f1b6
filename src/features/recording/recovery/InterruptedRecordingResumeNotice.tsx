import { useEffect, useRef } from 'react';
import { useNavigate } from 'react-router';
import { backoffDelay } from '#base/backoffDelay.ts';
import { isStillWanted } from '#base/isStillWanted.ts';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { appRoutes } from '#routing/paths.ts';
import { formatDateTime } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { useDialogTurn } from '#ui/dialogQueue/useDialogTurn.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { declineLostRecordings } from '#features/continuity/opening/lostRecently.ts';
import { isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore, writeRecorder } from '#features/recorderState/recorderStore.ts';
import {
  finishInterruptedRecording,
  lookupResumableRecording,
  type ResumableRecording,
} from './resumableRecording.ts';

const firstWaitMs = 5000;
const longestWaitMs = 300_000;

/** Loads the interrupted recording that the user can continue. */
function useResumableRecording(userId?: number) {
  const failures = useRef(0);
  const found = useLoaded(userId, async () => {
    const resumable = await lookupResumableRecording(userId!);
    failures.current = 0;
    if (!resumable) return undefined;
    const { isPrivate } = await import('../start/isPrivate.ts');
    return { ...resumable, isPrivate: await isPrivate(userId!, resumable) };
  });
  const { error, reload } = found;
  useEffect(() => {
    // Don't retry while the page is hidden. The page asks again when it becomes visible.
    if (!error || document.hidden) return undefined;
    const wait = backoffDelay(failures.current, firstWaitMs, longestWaitMs);
    failures.current += 1;
    const timer = setTimeout(reload, wait);
    return () => clearTimeout(timer);
  }, [error, reload]);
  useEffect(() => {
    if (userId === undefined) return undefined;
    const listening = new AbortController();
    onFocusOrReconnect(() => {
      if (!document.hidden) void reload();
    }, listening.signal);
    return () => listening.abort();
  }, [userId, reload]);
  return found;
}

/** Offers to continue or finish a recording that was interrupted on this device. */
export function InterruptedRecordingResumeNotice() {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const show = useToast();
  const { saving: finishing, save } = useSaving();
  const isRecording = useRecorderStore(isRecordingUnderWay);
  const signedInId = useAuthStore(({ user }) => user?.id);
  const userId = isRecording ? undefined : signedInId;
  const { value: found, replace, reload } = useResumableRecording(userId);
  const dismissedId = useRecorderStore((recorder) => recorder.dismissedId);
  const offer = found?.id === dismissedId ? undefined : found;
  // Show this dialog before all others, because the user may believe that the recording is still running.
  const mayOpen = useDialogTurn(offer !== undefined, { urgent: true });

  /** Adds the sound that a phone has recorded after the page was lost. Until now, it was kept from other readers. */
  async function addPhoneSound({ start }: ResumableRecording): Promise<void> {
    const { wantPhoneSound } = await import('./wantPhoneSound.ts');
    await wantPhoneSound(userId!, start!.managedMomentIdempotencyKey);
  }

  async function resume(offered: ResumableRecording): Promise<void> {
    const { id } = offered;
    replace(undefined);
    addPhoneSound(offered).catch(reportUnexpectedError);
    void navigate(appRoutes.record);
    const { setConferenceTarget, startRecording } = useRecorderStore.getState();
    // Recordings of conferences are never offered here, so this one must not go to a session that was chosen earlier.
    setConferenceTarget(undefined);
    await startRecording({ continuedId: id });
  }

  function decline(): void {
    writeRecorder({ dismissedId: offer?.id });
    declineLostRecordings(userId!);
  }

  async function finish(offered: ResumableRecording): Promise<void> {
    const { id } = offered;
    addPhoneSound(offered).catch(reportUnexpectedError);
    const isFinished = await save(
      () => finishInterruptedRecording(userId!, id),
      t('recordingResume.finishFailed'),
    );
    if (isFinished) {
      replace(undefined);
      show(t('recordingResume.saving'), 'success');
    }
    await reload();
  }

  // After a long break, suggest finishing a shared recording. Otherwise, its readers could see an unrelated
  // conversation.
  const isToFinish = offer && !offer.isPrivate && !isStillWanted('goOn', offer.heardAt);

  return (
    <FloatingSheet
      open={mayOpen}
      onClose={decline}
      title={t(offer?.paused ? 'recordingResume.pausedTitle' : 'recordingResume.title')}
      width="min(28rem, 100%)"
    >
      {offer && (
        <div className="grid gap-5 text-sm">
          <p className="text-muted">
            {t('recordingResume.description', {
              title: offer.title || t('recordingResume.untitled'),
              time: formatDateTime(offer.startedAt),
            })}
          </p>
          {!offer.isPrivate && <p className="text-warn">{t('recordingResume.shared')}</p>}
          <div className="flex flex-wrap justify-end gap-2">
            {/* The buttons never change places, because the user may be about to press one of them. */}
            <Button
              variant={isToFinish ? 'primary' : 'secondary'}
              loading={finishing}
              onClick={() => void finish(offer)}
            >
              {t('recordingResume.finish')}
            </Button>
            <Button
              variant={isToFinish ? 'secondary' : 'primary'}
              disabled={finishing}
              onClick={() => void resume(offer)}
            >
              {t('recordingResume.resume')}
            </Button>
          </div>
        </div>
      )}
    </FloatingSheet>
  );
}
