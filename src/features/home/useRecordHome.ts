import { useEffect, useRef, useState } from 'react';
import { useLocation, useNavigate, useSearchParams } from 'react-router';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useRemoteRecordingSessions } from '#features/live/remote/useRemoteRecordingSessions.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { useMomentRevalidation } from '#features/moments/useMomentRevalidation.ts';
import { isNoSpeechCode, isNoSpeechFailure } from '#models/moments/noSpeech.ts';
import { missingSummaryReason } from '#features/moments/processing/missingSummaryReason.ts';
import { startWorkspaceRecording } from '#features/projects/startWorkspaceRecording.ts';
import { useMeetingProject } from '#features/projects/useMeetingProject.ts';
import type { SummaryRun } from '#models/summary/run.ts';
import { t } from '#i18n/texts.ts';
import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { useRecordingGuide } from '#features/recording/guide/useRecordingGuide.ts';
import { isRecorderBusy, isRecording, isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import type { ComposeMode } from '#features/moments/compose/composeModes.ts';
import { useAsrModelPreparation } from '#features/recording/useAsrModelPreparation.ts';
import { useConferenceTargets } from './useConferenceTargets.ts';
import { useSubmitCompose } from './useSubmitCompose.ts';
import { isStillWanted } from '#base/isStillWanted.ts';
import { startRecordingAskedAt } from '#routing/intents.ts';
import { takeOnce } from '#routing/takeOnce.ts';

/** Show only after this time that a recording is starting, because rendering would delay the microphone. */
const quietStartMs = 300;

/**
 * Starts the recording that the user requested on another page, as soon as its project or conference session has
 * loaded.
 */
function useStartOnArrival(projectId: string, isReady: boolean, beginRecording: () => void): void {
  const show = useToast();
  const { pathname, search, state } = useLocation();
  const navigate = useNavigate();
  const waiting = useRef<{ projectId: string; askedAt: number }>(undefined);
  useEffect(() => {
    const askedAt = startRecordingAskedAt(state);
    if (askedAt !== undefined) {
      if (takeOnce(askedAt)) waiting.current = { projectId, askedAt };
      // Remove the request from the browser's history. Otherwise, Back would repeat it.
      void navigate({ pathname, search }, { replace: true });
      return;
    }
    const request = waiting.current;
    if (!request || (request.projectId === projectId && !isReady)) return;
    waiting.current = undefined;
    if (request.projectId !== projectId || isRecordingUnderWay(useRecorderStore.getState())) return;
    if (isStillWanted('begin', request.askedAt)) beginRecording();
    else show(t('errors.askedLongAgo'), 'info');
  });
}

/** Returns the state of the record page and its actions. */
export function useRecordHome() {
  const show = useToast();
  const report = useErrorToast();
  const [query, setQuery] = useSearchParams();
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
  const projectId = query.get('project')?.trim() ?? '';
  const recordingProject = useMeetingProject(projectId);
  const conference = useConferenceTargets(user?.id);
  // Set while a recording begins. On a slow network, the recorder has to load first.
  const [isBeginning, begin] = useOneAtATime(quietStartMs);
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
    useRecorderStore.getState().resetIdle();
    void useMomentStore.getState().loadMoments();
  }, []);
  // Another device may delete the moment that was just recorded.
  useMomentRevalidation();

  // Remove the project from the URL once its recording has begun, so that the next recording is the user's own.
  const isAddressUsed = recording && query.has('project');
  useEffect(() => {
    if (!isAddressUsed) return;
    setQuery(
      (query) => {
        query.delete('project');
        return query;
      },
      { replace: true },
    );
  }, [isAddressUsed, setQuery]);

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
    const isIts = moment.summary_run_id === run.run_id;
    if (isNoSpeechFailure(moment) || (isIts && isNoSpeechCode(run.error?.code)))
      show(t('momentProcessing.noSpeechTitle'), 'info');
    else if (moment.status === 'failed' || (isIts && run.status !== 'completed'))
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
      starting || isBeginning || guide.busy || recordingProject.loading || conference.targetLoading,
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
