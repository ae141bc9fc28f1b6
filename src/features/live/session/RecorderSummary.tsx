import { useDeferredValue } from 'react';
import { isRecording } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { useThrottledRecorder } from '#features/recorderState/useThrottledRecorder.ts';
import { LiveSummaryColumn } from '#features/summary/liveView/LiveSummaryColumn.tsx';

/** What the running recording has come to. It is drawn in small steps, between which the recording has its turn. */
export function RecorderSummary({
  onJumpToSegment,
}: {
  onJumpToSegment?: (segmentId: string) => void;
}) {
  const summary = useDeferredValue(useThrottledRecorder((recorder) => recorder.liveSummary));
  const segments = useDeferredValue(useThrottledRecorder((recorder) => recorder.segments));
  const recording = useRecorderStore(isRecording);
  return (
    <LiveSummaryColumn
      summary={summary}
      segments={segments}
      live={recording}
      onJumpToSegment={onJumpToSegment}
    />
  );
}
