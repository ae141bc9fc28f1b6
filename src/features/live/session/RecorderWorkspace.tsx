/*
 * Lays out the transcript and summary of the running recording, side by side on a wide screen and
 * as tabs on a narrow one. Both panes are built once by `useConferencePanes` from the recorder
 * store, and the width just decides which frame receives them. The chosen tab and the scroll
 * following are held here, above that choice, so they outlast a change of the layout. A jump from
 * the summary to a segment passes through here, because it may have to change the tab first.
 */
import { type Ref, useRef, useState } from 'react';
import { isRecording } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { useMediaQuery } from '#ui/environment/mediaQuery.ts';
import { Maximize2Icon } from '#ui/icons/icons.ts';
import { useScrollFollow } from '#ui/list/useScrollFollow.ts';
import { useConferencePanes } from '../conference/useConferencePanes.tsx';
import { LiveColumns } from '../panes/LiveColumns.tsx';
import type { LiveTab } from '../panes/liveTab.ts';
import { LiveTabbedPanes } from '../panes/LiveTabbedPanes.tsx';
import { useLiveSplit } from '../panes/useLiveSplit.ts';
import { usePaneLabels } from '../panes/usePaneLabels.ts';
import type { LiveTranscriptHandle } from '../transcript/useLiveTranscript.ts';

interface RecorderWorkspaceProps {
  ref: Ref<LiveTranscriptHandle>;
  /**
   * Called after the transcript tab has been chosen, and expected to do the actual jump.
   */
  onJumpToSegment: (segmentId: string) => void;
  onFocusSummary: () => void;
}

/** Shows the transcript and summary of a conference session to the organizer who records it. */
export function RecorderWorkspace({
  ref,
  onJumpToSegment,
  onFocusSummary,
}: RecorderWorkspaceProps) {
  const { t } = useTranslation();
  const segments = useRecorderStore((recorder) => recorder.segments);
  const partialSegment = useRecorderStore((recorder) => recorder.partialSegment);
  const summary = useRecorderStore((recorder) => recorder.liveSummary);
  const recording = useRecorderStore(isRecording);
  const audioDropped = useRecorderStore((recorder) => recorder.transcribeAudioDropped);
  const [tab, setTab] = useState<LiveTab>('summary');
  const scrollRef = useRef<HTMLDivElement>(null);
  // The same `scrollRef` must go to the transcript pane below, or the following would watch an
  // element that doesn't exist.
  const scrollFollow = useScrollFollow(scrollRef, segments.length === 0 && !partialSegment);
  const panes = useConferencePanes({
    state: { segments, partial: partialSegment, summary },
    live: recording,
    heardHere: true,
    transcriptPaneRef: ref,
    transcriptScrollRef: scrollRef,
    transcriptFollow: scrollFollow,
    // On a narrow screen the summary and transcript share one place, so the transcript must become
    // the chosen tab for the segment to be seen. With columns the tab has no visible effect, but
    // it is kept for when the window gets narrower.
    onJumpToSegment(segmentId) {
      setTab('transcript');
      onJumpToSegment(segmentId);
    },
    audioDropped,
    summaryAction: (
      <Button
        variant="ghost"
        size="icon-sm"
        aria-label={t('record.liveSummaryFullscreen')}
        onClick={onFocusSummary}
      >
        <Maximize2Icon size={16} />
      </Button>
    ),
  });
  const labels = usePaneLabels();
  const split = useLiveSplit();
  // 64rem are 1024 pixels at the usual root font size of 16 pixels. This hook and those above must
  // stay before the early return, because React needs the same hooks on each render.
  const hasColumns = useMediaQuery('(min-width: 64rem)');
  if (hasColumns) {
    return (
      <LiveColumns
        first={panes.transcript}
        second={panes.summary}
        label={labels.both}
        split={split}
      />
    );
  }
  // `tab` is controlled from here, so both a click on a tab and a jump to a segment can change it.
  return (
    <LiveTabbedPanes
      {...panes}
      tab={tab}
      onTabChange={setTab}
      transcriptLabel={labels.transcript}
      summaryLabel={labels.summary}
    />
  );
}
