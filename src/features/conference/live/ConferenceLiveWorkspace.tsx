/*
 * Joins a live transcript pane and a live summary pane under two tabs. It holds no state of its
 * own: the tab, the summary, the transcript data and the handlers come from the caller. Props that
 * are not named in the signature go to the transcript pane as they are, and the segments among
 * them also go to the summary pane.
 */
import '#base/unbuilt.ts';
import type { ReactNode, Ref } from 'react';
import { LiveTabbedPanes } from '#features/live/panes/LiveTabbedPanes.tsx';
import type { LiveTab } from '#features/live/panes/liveTab.ts';
import { usePaneLabels } from '#features/live/panes/usePaneLabels.ts';
import { LiveSummaryPane } from '#features/live/summary/LiveSummaryPane.tsx';
import type { LiveSummaryModel } from '#features/summary/live/model.ts';
import { LiveTranscriptPane } from '#features/live/transcript/LiveTranscriptPane.tsx';
import type {
  LiveTranscriptHandle,
  LiveTranscriptInput,
} from '#features/live/transcript/useLiveTranscript.ts';

/**
 * A new field of the transcript input, other than stats, becomes a prop here and reaches the
 * transcript pane without further changes.
 */
interface ConferenceLiveWorkspaceProps extends Omit<LiveTranscriptInput, 'stats'> {
  summary: LiveSummaryModel;
  live: boolean;
  tab: LiveTab;
  onTabChange: (tab: LiveTab) => void;
  /**
   * Attached to the transcript pane, so the caller holds the handle of that pane.
   */
  transcriptRef: Ref<LiveTranscriptHandle>;
  onJumpToSegment: (segmentId: string) => void;
  audioDropped: boolean;
  summaryAction: ReactNode;
}

/** What those who run a session see of it while it is recorded. */
export function ConferenceLiveWorkspace({
  summary,
  live,
  tab,
  onTabChange,
  transcriptRef,
  onJumpToSegment,
  audioDropped,
  summaryAction,
  ...transcript
}: ConferenceLiveWorkspaceProps) {
  const labels = usePaneLabels();
  return (
    <LiveTabbedPanes
      tab={tab}
      onTabChange={onTabChange}
      transcriptLabel={labels.transcript}
      summaryLabel={labels.summary}
      transcript={
        <LiveTranscriptPane
          {...transcript}
          ref={transcriptRef}
          live={live}
          audioDropped={audioDropped}
        />
      }
      summary={
        <LiveSummaryPane
          summary={summary}
          segments={transcript.segments}
          live={live}
          action={summaryAction}
          onJumpToSegment={onJumpToSegment}
        />
      }
    />
  );
}
