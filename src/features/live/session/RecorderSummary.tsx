import { useRecorderStore } from '#features/recording/recorderStore.ts';
import { LiveSummaryColumn } from '../summary/LiveSummaryColumn.tsx';

/** What the running recording has come to. */
export function RecorderSummary({
  onJumpToSegment,
}: {
  onJumpToSegment?: (segmentId: string) => void;
}) {
  const summary = useRecorderStore((recorder) => recorder.liveSummary);
  const segments = useRecorderStore((recorder) => recorder.segments);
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
