import { useEffect } from 'react';
import { useNavigate } from 'react-router';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { declineLostRecordings } from '#features/continuity/opening/lostRecently.ts';
import { noteWantedRecording } from '#features/microphone/native/sessionMetadata.ts';
import { isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore, writeRecorder } from '#features/recorderState/recorderStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';
import { useDialogTurn } from '#ui/dialogQueue/useDialogTurn.ts';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { isPrivate } from '../start/isPrivate.ts';
import {
  finishInterruptedRecording,
  lookupResumableRecording,
  type ResumableRecording,
} from './resumableRecording.ts';
import { ResumeSheet } from './ResumeSheet.tsx';
import { useRecordingOffer } from './useRecordingOffer.ts';
import { wantPhoneSound } from './wantPhoneSound.ts';

interface InterruptedRecording extends ResumableRecording {
  userId: number;
  /** Whether nobody else can read the recording. */
  isPrivate: boolean;
}

async function findInterrupted(userId: number): Promise<InterruptedRecording | undefined> {
  const resumable = await lookupResumableRecording(userId);
  if (!resumable) return undefined;
  return { ...resumable, userId, isPrivate: await isPrivate(userId, resumable) };
}

/**
 * After the page was lost, the phone may have gone on recording. Adds that sound to the moment, where other people may
 * hear it.
 */
async function addPhoneSound({ userId, start }: InterruptedRecording): Promise<void> {
  const { managedMomentIdempotencyKey: key } = start!;
  // Call this before the recording continues, so that only the earlier sound counts as wanted.
  noteWantedRecording(key);
  await wantPhoneSound(userId, key);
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
  const {
    value: found,
    replace,
    reload,
  } = useRecordingOffer(userId, () => findInterrupted(userId!));
  const dismissedId = useRecorderStore((recorder) => recorder.dismissedId);
  const offer = found?.id === dismissedId ? undefined : found;
  // Show this dialog before all others, because the user may believe that the recording is still running.
  const mayOpen = useDialogTurn(offer !== undefined, { urgent: true });
  const shown = mayOpen ? offer : undefined;
  const askedUserId = shown?.userId;
  useEffect(() => {
    // The tray can start a recording while this dialog is open. That recording must be a new one, because the user hasn't
    // chosen to continue the interrupted one.
    if (askedUserId !== undefined) declineLostRecordings(askedUserId);
  }, [askedUserId]);

  async function resume(offered: InterruptedRecording): Promise<void> {
    replace(undefined);
    addPhoneSound(offered).catch(reportUnexpectedError);
    void navigate(appRoutes.record);
    const { setConferenceTarget, startRecording } = useRecorderStore.getState();
    // Recordings of conferences are never offered here, so this one must not go to a session that was chosen earlier.
    setConferenceTarget(undefined);
    await startRecording({ continuedId: offered.id });
  }

  async function finish(offered: InterruptedRecording): Promise<void> {
    addPhoneSound(offered).catch(reportUnexpectedError);
    const isFinished = await save(
      () => finishInterruptedRecording(offered.userId, offered.id),
      t('recordingResume.finishFailed'),
    );
    if (isFinished) {
      replace(undefined);
      show(t('recordingResume.saving'), 'success');
    }
    await reload();
  }

  return (
    <ResumeSheet
      offer={shown}
      finishing={finishing}
      onClose={() => writeRecorder({ dismissedId: offer?.id })}
      onFinish={finish}
      onResume={resume}
    />
  );
}
