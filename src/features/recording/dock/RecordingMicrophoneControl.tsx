/*
 * Switches between two views, depending on whether the store has a recording under way. Each value
 * has a selector of its own, so that changes to other parts of the store, such as the elapsed
 * time, don't render this control. The text for a pause is looked up by its reason in
 * `pauseReasonMessageKeys`.
 */
import { ActiveMicrophoneControl } from '#features/microphone/choice/ActiveMicrophoneControl.tsx';
import { MicrophoneSettingsButton } from '#features/microphone/choice/MicrophoneSettingsButton.tsx';
import { pauseReasonMessageKeys } from '#features/recorderState/pauseReasons.ts';
import { isPaused, isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { isSilent } from '#features/recorderState/recordingStatus.ts';
import { useTranslation } from '#i18n/texts.ts';

/**
 * Lets the user choose a microphone before the recording begins. During the recording, shows the microphone and the
 * reason for a pause.
 */
export function RecordingMicrophoneControl() {
  const { t } = useTranslation();
  const isUnderWay = useRecorderStore(isRecordingUnderWay);
  const microphone = useRecorderStore((recorder) => recorder.microphone);
  const paused = useRecorderStore(isPaused);
  const isMuted = useRecorderStore(isSilent);
  const pauseReason = useRecorderStore((recorder) => recorder.pauseReason);
  // Stays below the hooks, because React needs them to run in the same order on every render.
  if (!isUnderWay) return <MicrophoneSettingsButton row />;
  return (
    <div className="grid gap-1">
      <ActiveMicrophoneControl microphone={microphone} paused={paused} isMuted={isMuted} />
      {paused && pauseReason !== undefined && (
        <output className="text-xs text-muted">{t(pauseReasonMessageKeys[pauseReason])}</output>
      )}
    </div>
  );
}
