import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';
import { LiveFocusFrame } from '../panes/LiveFocusFrame.tsx';
import { LiveRecordingBar } from './LiveRecordingBar.tsx';
import { RecorderSummary } from './RecorderSummary.tsx';

/** Shows only the summary of the running recording, below the recording's controls. */
export function LiveFocusOverlay({ onClose }: { onClose: () => void }) {
  const isWide = useTabletOrWider();
  return (
    <LiveFocusFrame
      head={<LiveRecordingBar variant={isWide ? 'toolbar' : 'dock'} />}
      onClose={onClose}
    >
      <RecorderSummary />
    </LiveFocusFrame>
  );
}
