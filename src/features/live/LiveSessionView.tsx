import '#base/unbuilt.ts';
import { pauseReasonMessageKeys } from '#features/recording/controls/pauseReasons.ts';
import { RecordingClock } from '#features/recording/controls/RecordingClock.tsx';
import { RecordingControls } from '#features/recording/controls/RecordingControls.tsx';
import { RecordingLevelMeter } from '#features/recording/controls/RecordingLevelMeter.tsx';
import type { RecorderState } from '#features/recording/core/state.ts';
import { MiniProgramRecordingNotice } from '#features/recording/page/MiniProgramRecordingNotice.tsx';
import { useRecorderStore } from '#features/recording/recorderStore.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import type { TextKey } from '#texts/keys.ts';
import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';
import { ChevronDownIcon } from '#ui/icons/icons.ts';
import { LivePanes } from './LivePanes.tsx';

function statusKey({ paused, pauseReason, transcribeStatus }: RecorderState): TextKey {
  if (paused) return pauseReasonMessageKeys[pauseReason ?? RecordingPauseReason.USER];
  if (transcribeStatus === 'degraded') return 'record.statusDegraded';
  if (transcribeStatus === 'connecting') return 'record.statusConnecting';
  if (transcribeStatus === 'reconnecting') return 'record.transcribeReconnecting';
  return transcribeStatus === 'live' ? 'record.statusLive' : 'record.dockRecording';
}

function toneOf({ paused, transcribeStatus }: RecorderState): 'live' | 'paused' | 'warning' {
  if (paused) return 'paused';
  return transcribeStatus === 'degraded' || transcribeStatus === 'reconnecting'
    ? 'warning'
    : 'live';
}

function Clock() {
  const { t } = useTranslation();
  const recorder = useRecorderStore();
  const { elapsed, waveformLevels, paused } = recorder;
  return (
    <>
      <RecordingClock
        elapsed={elapsed}
        tone={toneOf(recorder)}
        statusLabel={t(statusKey(recorder))}
        size="lg"
      />
      <RecordingLevelMeter levels={waveformLevels} paused={paused} className="min-w-0 flex-1" />
    </>
  );
}

function Panes() {
  const segments = useRecorderStore((recorder) => recorder.segments);
  const partial = useRecorderStore((recorder) => recorder.partialSegment);
  const summary = useRecorderStore((recorder) => recorder.liveSummary.markdown);
  return <LivePanes lines={partial ? [...segments, partial] : segments} summary={summary} />;
}

function Controls() {
  const paused = useRecorderStore((recorder) => recorder.paused);
  const resuming = useRecorderStore((recorder) => recorder.resuming);
  const pausing = useRecorderStore((recorder) => recorder.pausing);
  const stopping = useRecorderStore((recorder) => recorder.stopping);
  const { pauseRecording, resumeRecording, stopRecording } = useRecorderStore.getState();
  return (
    <RecordingControls
      showPause
      paused={paused}
      resuming={resuming}
      pauseDisabled={pausing || stopping}
      stopDisabled={stopping}
      onTogglePause={() => (paused ? void resumeRecording() : pauseRecording())}
      onStop={() => stopRecording()}
    />
  );
}

/** The recording of this device while it runs. */
export default function LiveSessionView() {
  const { t } = useTranslation();
  const tabletOrWider = useTabletOrWider();
  return (
    <div className="mx-auto flex h-full min-h-0 w-full max-w-6xl flex-1 flex-col gap-3 p-4 md:p-6">
      <header className="flex items-center gap-4">
        <Clock />
        {!tabletOrWider && (
          <Button
            variant="ghost"
            size="icon-sm"
            aria-label={t('common.collapse')}
            onClick={() => useRecorderStore.getState().minimize()}
          >
            <ChevronDownIcon size={18} />
          </Button>
        )}
      </header>
      <MiniProgramRecordingNotice />
      <Panes />
      <footer className="flex justify-center">
        <Controls />
      </footer>
    </div>
  );
}
