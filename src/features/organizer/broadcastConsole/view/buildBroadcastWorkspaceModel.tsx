/*
 * Combines the state of the broadcast console with that of the recorder into the props of the
 * workspace, including the ready-made controls. It is a plain function without hooks, so its
 * caller has to run it again whenever the model changes. The displayed values come from the model,
 * while the recorder's actions are taken straight from the store. What the organizer sees of the
 * broadcast is derived by `broadcastView`.
 */
import { ConferencePublisherPanel } from '#features/broadcast/publisher/ConferencePublisherPanel.tsx';
import { writeConferenceTranslationLanguages } from '#features/conference/translationChoice.ts';
import { saveConferenceTranscriptionMode } from '#features/recorderState/conference/transcriptionMode.ts';
import { isRecording, isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { RecordingMicrophoneControl } from '#features/recording/dock/RecordingMicrophoneControl.tsx';
import { runningTake } from '#features/recording/take/take.ts';
import { RecordingUploadRecoveryNotice } from '#features/upload/ui/RecordingUploadRecoveryNotice.tsx';
import { formatClock } from '#i18n/formatClock.ts';
import { isOpened } from '../openedBroadcast.ts';
import { isSentByThisDevice } from '../otherSender.ts';
import type { BroadcastConsoleModel } from '../useConferenceBroadcastConsole.ts';
import { broadcastView } from './broadcastView.ts';
import { ConferenceModePicker } from './ConferenceModePicker.tsx';
import { ConferenceTranslationPicker } from './ConferenceTranslationPicker.tsx';
import type { BroadcastWorkspaceProps } from './workspaceProps.ts';

/** Shows the recorded time. As a component of its own, it doesn't make the workspace render every second. */
function Elapsed() {
  // The selector returns only `elapsed`, so other changes of the recorder don't render this
  // component.
  return formatClock(useRecorderStore((recorder) => recorder.elapsed));
}

/** Returns the props of the broadcast workspace. Undefined if there is nothing to broadcast. */
export function buildBroadcastWorkspaceModel(
  model: BroadcastConsoleModel,
): BroadcastWorkspaceProps | undefined {
  const { target, recorder, userId, busy, stopped, stoppedAtMs } = model;
  // Everything below needs a target, so callers must handle the missing workspace.
  if (!target) return undefined;
  const { conference_id, session_id } = target;
  // `getState` reads the actions without a subscription, which also works outside of a component.
  const {
    setTranscriptionMode,
    setTranscriptOutputLanguages,
    pauseRecording,
    resumeRecording,
    retryConferenceAttachment,
  } = useRecorderStore.getState();
  // Both pickers share these rules: they are disabled during any `busy` step, and locked as long
  // as a recording is under way.
  const picker = {
    disabled: busy !== undefined,
    locked: isRecordingUnderWay(recorder),
  };
  // While the user is unknown, this is false, so an opened broadcast without sound here appears as
  // interrupted rather than as sent elsewhere.
  const sentElsewhere =
    isOpened(target) && userId !== undefined && !isSentByThisDevice(userId, target);
  // Without a running take, for example after a reload, this is undefined, and `broadcastView`
  // then applies its stricter limit of 120 minutes for a rehearsal.
  const pausedAtMs = runningTake()?.control.pausedAt;
  const broadcast = broadcastView(
    { target, busy, stopped, stoppedAtMs, sentElsewhere, pausedAtMs },
    recorder,
  );
  // The order of the spreads matters. The recorder comes first, so that the props below replace
  // its fields of the same name, such as `error`. That prop takes the first message that isn't
  // empty, with those of the broadcast's lifecycle before those of the recorder. The fields of
  // `model.content` replace what stands above them, but not what follows.
  return {
    ...recorder,
    broadcast,
    target,
    organizerName: model.organizerName,
    publisher: (
      <ConferencePublisherPanel
        ref={model.publisherRef}
        target={target}
        controlled
        ended={stopped}
        onSendAgain={isRecording(recorder) ? () => void model.sendAgain() : undefined}
      />
    ),
    microphoneControl: <RecordingMicrophoneControl />,
    transcriptionModeControl: (
      <ConferenceModePicker
        {...picker}
        value={recorder.transcriptionMode}
        onChange={(mode) => {
          // The store is updated even if the user is unknown. The choice is saved only for a known
          // user, under the conference and the session.
          setTranscriptionMode(mode);
          if (userId !== undefined)
            saveConferenceTranscriptionMode(userId, conference_id, session_id, mode);
        }}
      />
    ),
    translationControl: (
      <ConferenceTranslationPicker
        {...picker}
        value={recorder.transcriptOutputLanguages}
        onChange={(languages) => {
          // As with the mode, the choice applies at once and is saved only for a known user.
          setTranscriptOutputLanguages(languages);
          if (userId !== undefined)
            writeConferenceTranslationLanguages(userId, conference_id, session_id, languages);
        }}
      />
    ),
    uploadNotice: <RecordingUploadRecoveryNotice inline />,
    elapsedLabel: <Elapsed />,
    error:
      model.lifecycleError ||
      model.videoArchiveError ||
      recorder.error ||
      recorder.finishError ||
      model.transcriptError,
    ...model.content,
    tab: model.tab,
    onTabChange: model.setTab,
    transcriptPaneRef: model.transcriptPaneRef,
    transcriptScrollRef: model.transcriptScrollRef,
    transcriptFollow: model.transcriptFollow,
    onJumpToSegment: model.jumpToSegment,
    onStartRecording: () => void model.beginRecording(),
    // Stopping goes through the model, not through the recorder, because the broadcast has to end
    // as well.
    onStopRecording: () => void model.endBroadcast(),
    onPauseRecording: recorder.recordingProtocolVersion === 1 ? () => pauseRecording() : undefined,
    // Only pausing depends on the protocol version. Resuming is passed on in any case.
    onResumeRecording: () => void resumeRecording(),
    onRetryAttachment: retryConferenceAttachment,
    remoteLiveState: model.remoteLiveState,
    transcriptConnection: model.transcriptConnection,
    onConnectTranscript: model.connectTranscript,
    onDisconnectTranscript: model.disconnectTranscript,
  };
}
