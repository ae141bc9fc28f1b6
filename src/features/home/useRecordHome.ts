import { useEffect, useState } from 'react';
import { useSearchParams } from 'react-router';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useRemoteRecordingSessions } from '#features/live/remote/useRemoteRecordingSessions.ts';
import type { ComposeMode } from '#features/moments/compose/composeModes.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { missingSummaryReason } from '#features/moments/processing/missingSummaryReason.ts';
import { useMomentRevalidation } from '#features/moments/useMomentRevalidation.ts';
import { startWorkspaceRecording } from '#features/projects/startWorkspaceRecording.ts';
import { useMeetingProject } from '#features/projects/useMeetingProject.ts';
import { preparedRecorder } from '#features/recorderState/actions.ts';
import { isRecorderBusy, isRecording, isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { useRecordingGuide } from '#features/recording/guide/useRecordingGuide.ts';
import { useAsrModelPreparation } from '#features/recording/useAsrModelPreparation.ts';
import { t } from '#i18n/texts.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { isNoSpeechCode, isNoSpeechFailure } from '#models/moments/noSpeech.ts';
import type { SummaryRun } from '#models/summary/run.ts';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useConferenceTargets } from './useConferenceTargets.ts';
import { useStartOnArrival } from './useStartOnArrival.ts';
import { useSubmitCompose } from './useSubmitCompose.ts';

/** Show only after this time that a loaded recorder is starting, because rendering would delay the microphone. */
const quietStartMs = 300;

/**
 * Returns the id of the project in the URL, or an empty string. Once a recording has begun, removes the project from the
 * URL, so that the next recording is the user's own.
 */
function useProjectInUrl(recording: boolean): string {
  const [query, setQuery] = useSearchParams();
  const isUsed = recording && query.has('project');
  useEffect(() => {
    if (!isUsed) return;
    setQuery(
      (before) => {
        before.delete('project');
        return before;
      },
      { replace: true },
    );
  }, [isUsed, setQuery]);
  return query.get('project')?.trim() ?? '';
}

/** Returns the state of the record page and its actions. */
export function useRecordHome() {
  const show = useToast();
  const report = useErrorToast();
  const user = useAuthStore((account) => account.user) ?? undefined;
  const recording = useRecorderStore(isRecording);
  const starting = useRecorderStore(({ phase }) => phase === 'starting');
  const stopping = useRecorderStore(({ phase }) => phase === 'stopping');
  const activeMomentId = useRecorderStore((recorder) => recorder.activeMomentId);
  const lastSavedMomentId = useRecorderStore((recorder) => recorder.lastSavedMomentId);
  const isIdle = !useRecorderStore(isRecorderBusy);

  const [mode, setMode] = useState<ComposeMode>('audio');
  const { busy, submitCompose } = useSubmitCompose(mode, () => setMode('audio'));
  const guide = useRecordingGuide(user?.id);
  const projectId = useProjectInUrl(recording);
  const recordingProject = useMeetingProject(projectId);
  const conference = useConferenceTargets(user?.id);
  // Set while a recording begins. On a slow network, the recorder has to load first, which is shown at once.
  const [isBeginning, begin] = useOneAtATime(preparedRecorder() && quietStartMs);
  // While the user is about to record, don't open the recording of another device.
  const isFree = isIdle && !isBeginning && !guide.open && !guide.busy;
  const remoteRecording = useRemoteRecordingSessions({
    enabled: mode === 'audio' && !busy && isFree,
    activeMomentId,
    lastSavedMomentId,
    userId: user?.id,
  });
  useAsrModelPreparation();

  useEffect(() => {
    useRecorderStore.getState().clearIfIdle();
    void useMomentStore.getState().loadMoments();
  }, []);
  // Another device may delete the moment that was just recorded.
  useMomentRevalidation();

  async function start(askedAt: number): Promise<void> {
    const { conferenceTarget, clearError } = useRecorderStore.getState();
    if (conferenceTarget?.new_broadcast) {
      const { beginNewBroadcast } = await import('#features/recording/beginNewBroadcast.ts');
      await beginNewBroadcast(conferenceTarget, user?.id);
    }
    clearError();
    await startWorkspaceRecording(recordingProject.project, { askedAt });
  }

  function beginRecording(): void {
    const isWaiting = conference.targetLoading || recordingProject.loading;
    if (isWaiting || isRecordingUnderWay(useRecorderStore.getState())) return;
    if (projectId && (!recordingProject.project || conference.conferenceSlug)) {
      recordingProject.refuse();
      return;
    }
    if (conference.conferenceSlug && !conference.conferenceTarget) {
      show(t('conference.record.targetUnavailable'), 'error');
      return;
    }
    if (conference.isChoosingSession) {
      show(t('conference.record.selectSession'), 'info');
      return;
    }
    guide.beforeFirstRecording((askedAt) => {
      begin(() => start(askedAt)).catch((failure: unknown) => report(failure));
    });
  }
  // The next recording can begin only after the last one has ended.
  const isReady = !recordingProject.loading && !conference.targetLoading && !stopping;
  useStartOnArrival(projectId, isReady, () => {
    // If the project can't be loaded, `useMeetingProject` has already shown an error.
    if (!projectId || recordingProject.project) beginRecording();
  });

  function handleRemoteEnded(run: SummaryRun, detail: MomentDetail): void {
    useMomentStore.getState().acceptObservedMoment(detail);
    remoteRecording.finish(run.run_id);
    const { moment } = detail;
    const isLatestRun = moment.summary_run_id === run.run_id;
    if (isNoSpeechFailure(moment) || (isLatestRun && isNoSpeechCode(run.error?.code)))
      show(t('momentProcessing.noSpeechTitle'), 'info');
    else if (moment.status === 'failed' || (isLatestRun && run.status !== 'completed'))
      show(missingSummaryReason(moment, run), 'error');
  }

  return {
    user,
    guide,
    recordingProject,
    ...conference,
    recording,
    starting,
    stopping,
    /**
     * Whether the recorder is starting, or still waits for the permission guide, the project or the conference session.
     */
    preparing:
      starting ||
      isBeginning ||
      guide.open ||
      guide.busy ||
      recordingProject.loading ||
      conference.targetLoading,
    mode,
    setMode,
    busy,
    submitCompose,
    beginRecording,
    remoteRecording,
    handleRemoteEnded,
    isDesktop: useTabletOrWider(),
  };
}

export type RecordHomeModel = ReturnType<typeof useRecordHome>;
