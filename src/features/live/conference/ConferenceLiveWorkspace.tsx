/*
 * Puts the transcript and the summary of a session into tabbed panes. It keeps no state: the
 * caller owns the selected tab and the ref to the transcript, and carries out the jumps that the
 * summary asks for.
 */
import '#base/unbuilt.ts';
import type { ReactNode, Ref } from 'react';
import { LiveTabbedPanes } from '../panes/LiveTabbedPanes.tsx';
import type { LiveTab } from '../panes/liveTab.ts';
import { usePaneLabels } from '../panes/usePaneLabels.ts';
import { LiveSummaryPane } from '#features/summary/liveView/LiveSummaryPane.tsx';
import type { LiveSummaryModel } from '#records/liveSummary/model.ts';
import { LiveTranscriptPane } from '../transcript/LiveTranscriptPane.tsx';
import type { LiveTranscriptHandle, LiveTranscriptInput } from '../transcript/useLiveTranscript.ts';

/**
 * Takes over the inputs of the transcript except `stats`, so a new input reaches the pane through
 * the rest props without a change here.
 */
interface ConferenceLiveWorkspaceProps extends Omit<LiveTranscriptInput, 'stats'> {
  summary: LiveSummaryModel;
  live: boolean;
  tab: LiveTab;
  onTabChange: (tab: LiveTab) => void;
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
  // `live` and `audioDropped` are taken out of the rest props, so they have to be passed on by
  // name. `segments` stays in `transcript`, and both panes get the same lines.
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
