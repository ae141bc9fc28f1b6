import { useDeferredValue } from 'react';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { useThrottledRecorder } from '#features/recorder/useThrottledRecorder.ts';
import { LiveSummaryColumn } from '#features/summary/liveView/LiveSummaryColumn.tsx';

/** What the running recording has come to. It is drawn in small steps, between which the recording has its turn. */
export function RecorderSummary({
  onJumpToSegment,
}: {
  onJumpToSegment?: (segmentId: string) => void;
}) {
  const summary = useDeferredValue(useThrottledRecorder((recorder) => recorder.liveSummary));
  const segments = useDeferredValue(useThrottledRecorder((recorder) => recorder.segments));
  const isRecording = useRecorderStore((recorder) => recorder.recording);
  return (
    <LiveSummaryColumn
      summary={summary}
      segments={segments}
      live={isRecording}
      onJumpToSegment={onJumpToSegment}
    />
  );
}
