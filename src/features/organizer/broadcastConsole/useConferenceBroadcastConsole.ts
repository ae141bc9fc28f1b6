import { useCallback, useEffect, useRef, useState } from 'react';
import { useSearchParams } from 'react-router';
import { useStore } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import { whenIdle } from '#base/whenIdle.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useConferenceSessionTab } from '#features/conference/useConferenceSessionTab.ts';
import type { ConferenceLiveState } from '#features/live/events/liveState.ts';
import { useTranscriptJump } from '#features/live/session/useTranscriptJump.ts';
import { prepareRecorder } from '#features/recorderState/actions.ts';
import { startBroadcastCompletionRetry } from '#features/recorderState/conference/broadcastCompletion.ts';
import { isRecording } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { useAsrModelPreparation } from '#features/recording/useAsrModelPreparation.ts';
import { useSavedMessage } from '#features/recording/useSavedMessage.ts';
import { t } from '#i18n/texts.ts';
import { useNativeBackAction } from '#routing/nativeBack.ts';
import { goBackTo } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { usePolling } from '#ui/environment/usePolling.ts';
import { useScrollFollow } from '#ui/list/useScrollFollow.ts';
import { useFrameContext } from '#ui/page/frameContext.ts';
import { useLeaveQuestion } from '#ui/page/useLeaveQuestion.ts';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { startReplayRecovery } from '../replayUpload/startReplayRecovery.ts';
import { BroadcastSteps } from './broadcastSteps.ts';
import { consoleQuestions } from './consoleQuestions.ts';
import { transcriptFollower } from './followTranscript.ts';
import { type BroadcastEntry, BroadcastEntryError, loadBroadcastEntry } from './loadEntry.ts';

export interface ConsoleAddress {
  slug: string;
  /** The id as it appears in the URL. */
  sessionId: string;
}

/** How often a console checks for changes by other organizers. */
const intervalMs = 10_000;

/** Loads the broadcast that the console can start or resume, and checks regularly for changes. */
function useBroadcastConsoleTarget({ slug, sessionId }: ConsoleAddress, steps: BroadcastSteps) {
  const [query] = useSearchParams();
  const userId = useAuthStore(({ user }) => user?.id);
  const resumeRequested = query.get('resume') === '1';
  const newBroadcastRequested = query.get('new_broadcast') === '1';
  const request = { slug, sessionId, userId, resumeRequested, newBroadcastRequested };
  const entry = useLoaded(JSON.stringify(request), async (signal, before?: BroadcastEntry) => {
    // The link's request to resume a broadcast applies only to the first load.
    const wish = { resumeRequested: resumeRequested && !before, newBroadcastRequested };
    try {
      const found = await loadBroadcastEntry({ ...request, ...wish });
      if (signal.aborted) return found;
      if (!before) steps.broadcast.showEntry(found);
      else if (steps.broadcast.isIdle()) steps.broadcast.updateEntry(found);
      return found;
    } catch (failure) {
      const isRefused = failure instanceof BroadcastEntryError && steps.broadcast.isIdle();
      if (!signal.aborted && (!before || isRefused)) steps.broadcast.showEntry(undefined, failure);
      throw failure;
    }
  });
  const isKnown = entry.value !== undefined;
  usePolling(() => (isKnown && steps.broadcast.isIdle() ? intervalMs : undefined), entry.refresh);
  return entry;
}

/** Finishes earlier broadcasts of this device: repeats failed requests to end them, and uploads their videos. */
function useUnfinishedWork(): void {
  const userId = useAuthStore(({ user }) => user?.id);
  const { framed } = useFrameContext();
  useEffect(() => {
    // Inside the application's frame, the frame already does this.
    if (userId === undefined || framed) return undefined;
    const stops = [startBroadcastCompletionRetry(userId), startReplayRecovery(userId)];
    return () => stops.forEach((stop) => stop());
  }, [userId, framed]);
}

/** Returns the state of the recording, without the values that change all the time. */
const useRecording = () =>
  useRecorderStore(
    useShallow((recorder) => ({
      phase: recorder.phase,
      pauseReason: recorder.pauseReason,
      resuming: recorder.resuming,
      saving: recorder.saving,
      localCommitPending: recorder.localCommitPending,
      finishStage: recorder.finishStage,
      finishProgress: recorder.finishProgress,
      resumeStage: recorder.resumeStage,
      recordingProtocolVersion: recorder.recordingProtocolVersion,
      transcriptionMode: recorder.transcriptionMode,
      transcribeStatus: recorder.transcribeStatus,
      transcriptOutputLanguages: recorder.transcriptOutputLanguages,
      error: recorder.error ?? recorder.liveError,
      finishError: recorder.finishError,
      activeMomentId: recorder.activeMomentId,
      activeSummaryRunId: recorder.activeSummaryRunId,
      conferenceAttachStatus: recorder.conferenceAttachStatus,
      conferenceAttachError: recorder.conferenceAttachError,
    })),
  );

/** Returns the transcript and summary, and the functions to scroll and jump to a line. */
function useTranscript(showTranscript: () => void, remote?: ConferenceLiveState) {
  const segments = useRecorderStore((recorder) => recorder.segments);
  const partialSegment = useRecorderStore((recorder) => recorder.partialSegment);
  const liveSummary = useRecorderStore((recorder) => recorder.liveSummary);
  const transcriptScrollRef = useRef<HTMLDivElement>(null);
  const shown = remote ?? { segments, partial: partialSegment };
  const isEmpty = shown.segments.length === 0 && !shown.partial;
  const transcriptFollow = useScrollFollow(transcriptScrollRef, isEmpty);
  const [transcriptPaneRef, jumpToSegment] = useTranscriptJump(showTranscript);
  const content = { segments, partialSegment, liveSummary };
  return { content, transcriptScrollRef, transcriptFollow, transcriptPaneRef, jumpToSegment };
}

/** Returns the state and the actions of the broadcast console of a session. */
export function useConferenceBroadcastConsole(address: ConsoleAddress) {
  const report = useErrorToast();
  const [remote] = useState(transcriptFollower);
  const [confirm, question] = useConfirm();
  const [questions] = useState(() => consoleQuestions(confirm));
  const [steps] = useState(
    () =>
      new BroadcastSteps({
        ...questions,
        leaveTranscript: remote.disconnect,
        onEndFailed: (failure) => report(failure, { message: t('common.operationFailed') }),
      }),
  );
  const entry = useBroadcastConsoleTarget(address, steps);
  const state = useStore(steps.broadcast.store);
  const { tab, setTab } = useConferenceSessionTab();
  const recorder = useRecording();
  const userId = useAuthStore(({ user }) => user?.id);
  const remoteState = useStore(remote.store);
  const showTranscript = useCallback(() => setTab('transcript'), [setTab]);
  const transcript = useTranscript(showTranscript, remoteState.remoteLiveState);
  useUnfinishedWork();
  useAsrModelPreparation();
  useSavedMessage({ hasRecoveryCard: true });
  // Load the recorder's code early, because a takeover leaves the audience without sound until this device records.
  useEffect(() => whenIdle(() => void prepareRecorder().catch(() => {})), []);

  useLeaveQuestion(
    (there, here) => there.pathname !== here.pathname && steps.isSending(),
    questions.confirmLeave,
  );
  // If this page was opened first, the back button of a phone would close the application and end the recording.
  useNativeBackAction(isRecording(recorder), () =>
    goBackTo(appRoutes.conferenceManage(address.slug)),
  );

  useEffect(() => {
    const recorder = useRecorderStore.getState();
    recorder.clearIfIdle();
    // Remove errors from other pages, because they have nothing to do with this broadcast.
    if (!isRecording(recorder)) recorder.clearError();
    return steps.open();
  }, [steps]);
  const broadcastId = state.target?.broadcast_id;
  useEffect(() => {
    // Wait until the publisher panel is on the page, because most automatic steps need it.
    const timer = setTimeout(steps.runAutomaticStep);
    return () => clearTimeout(timer);
  }, [steps, broadcastId]);
  useEffect(() => remote.disconnect, [remote, broadcastId]);

  return {
    ...state,
    question,
    loading: entry.loading,
    reload: entry.reload,
    organizerName: entry.value?.organizerName ?? '',
    publisherRef: steps.connectPublisher,
    userId,
    recorder,
    ...transcript,
    ...remoteState,
    tab,
    setTab,
    beginRecording: steps.begin,
    endBroadcast: steps.endWhenSure,
    sendAgain: steps.sendAgain,
    connectTranscript(): void {
      if (broadcastId === undefined || isRecording(useRecorderStore.getState())) return;
      setTab('transcript');
      const { slug, sessionId } = address;
      remote.connect({ slug, sessionId: Number(sessionId), broadcastId });
    },
    disconnectTranscript: remote.disconnect,
  };
}

export type BroadcastConsoleModel = ReturnType<typeof useConferenceBroadcastConsole>;
