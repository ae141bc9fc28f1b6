import { useDeferredValue } from 'react';
import { isRecording } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { LiveSummaryColumn } from '#features/summary/liveView/LiveSummaryColumn.tsx';

/** Shows the summary of the running recording. It renders with low priority, so that the recording isn't delayed. */
export function RecorderSummary({
  onJumpToSegment,
}: {
  onJumpToSegment?: (segmentId: string) => void;
}) {
  const summary = useDeferredValue(useRecorderStore((recorder) => recorder.liveSummary));
  const segments = useDeferredValue(useRecorderStore((recorder) => recorder.segments));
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
