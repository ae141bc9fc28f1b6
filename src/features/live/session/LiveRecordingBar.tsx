/*
 * Connects the recorder store to the status bar of the recording, which gets its clock, text,
 * meter and buttons as separate slots. The bar selects the few fields that it needs and derives
 * from them which buttons are enabled, and clicks go back to the actions of the store. The time is
 * read in a component below the bar, so the bar itself doesn't depend on it.
 */
import type { ReactNode } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { showRecordingPause } from '#features/recorderState/pauseReasons.ts';
import { isRecording } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import {
  soundStatus,
  type RecordingStatus,
  recordingStatus,
} from '#features/recorderState/recordingStatus.ts';
import { restoreLabelKey } from '#features/recorderState/restoreLabelKey.ts';
import { RecorderLevelBars } from '#features/recording/dock/RecorderLevelBars.tsx';
import { RecordingClock } from '#features/recording/dock/RecordingClock.tsx';
import { RecordingControls } from '#features/recording/dock/RecordingControls.tsx';
import { RecordingStatusBar } from '#features/recording/dock/RecordingStatusBar.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';

/** A component of its own, so that only the clock renders every second. */
function Clock({ tone, labelKey }: RecordingStatus) {
  const { t } = useTranslation();
  const elapsed = useRecorderStore((recorder) => recorder.elapsed);
  return <RecordingClock elapsed={elapsed} tone={tone} statusLabel={t(labelKey)} size="lg" />;
}

interface LiveRecordingBarProps {
  /** `toolbar` is above a wide view, `dock` at the bottom of a phone. */
  variant: 'toolbar' | 'dock';
  trailing?: ReactNode;
}

/** Shows the length, status and sound level of the recording, with buttons to pause and end it. */
export function LiveRecordingBar({ variant, trailing }: LiveRecordingBarProps) {
  const { t } = useTranslation();
  // The selector builds a new object on each call, so it needs the shallow comparison. Without it,
  // each change in the store, such as a tick of `elapsed`, would look like a new value.
  // `lacksSound` is reduced to a boolean here for the same reason: the bar renders when the
  // warning appears or goes, not when other details of the sound change.
  const recorder = useRecorderStore(
    useShallow((recorder) => ({
      phase: recorder.phase,
      resuming: recorder.resuming,
      restoreSystemAudio: recorder.restoreSystemAudio,
      lacksSound: soundStatus(recorder).tone === 'warning',
    })),
  );
  const { pauseRecording, resumeRecording, stopRecording } = useRecorderStore.getState();
  // Compared field by field too. The result is spread into the clock, and its label is also
  // written out as text while the recording is paused or lacks sound.
  const status = useRecorderStore(useShallow(recordingStatus));
  // The dock has less width, so it gets compact controls and 18 level bars instead of 32.
  const isDock = variant === 'dock';
  const { resuming, restoreSystemAudio } = recorder;
  // Also decides what the pause button does: it resumes if this is true and pauses otherwise.
  const paused = recorder.phase === 'paused';
  // True in each phase that `isRecording` rejects, and then both buttons are disabled. `resuming`
  // disables just the pause button, so a recording can still be stopped while it resumes.
  const isEnding = !isRecording(recorder);
  return (
    <RecordingStatusBar
      variant={variant}
      label={t('ui2.live.controls')}
      clock={<Clock {...status} />}
      meta={
        <>
          {(paused || recorder.lacksSound) && t(status.labelKey)}
          {restoreSystemAudio && (
            <Button
              variant="secondary"
              size="sm"
              className="ml-2"
              onClick={() => void restoreSystemAudio()}
            >
              {t(restoreLabelKey())}
            </Button>
          )}
        </>
      }
      meter={<RecorderLevelBars bars={isDock ? 18 : 32} paused={paused} />}
      actions={
        <>
          <RecordingControls
            compact={isDock}
            showPause={showRecordingPause}
            paused={paused}
            resuming={resuming}
            pauseDisabled={isEnding || resuming}
            stopDisabled={isEnding}
            onTogglePause={() => (paused ? void resumeRecording() : pauseRecording())}
            onStop={() => stopRecording()}
          />
          {trailing}
        </>
      }
    />
  );
}
