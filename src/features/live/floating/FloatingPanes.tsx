/*
 * Lays out the transcript and the summary of a recording that runs in another window. The content
 * arrives ready for display, and the frame adds the phase, the pause and the figures. Both panes
 * are built first and then placed side by side or behind tabs, depending on `hasColumns`. The
 * chosen tab belongs to the parent, so a tab click and a jump from the summary both go through
 * `onModeChange`.
 */
import { useCallback, useRef } from 'react';
import { RecordingLevelMeter } from '#features/microphone/levels/RecordingLevelMeter.tsx';
import { LiveSummaryColumn } from '#features/summary/liveView/LiveSummaryColumn.tsx';
import type { TranscriptFrame } from '#hosts/desktop/transcriptFrame.ts';
import { useTranslation } from '#i18n/texts.ts';
import { PauseIcon } from '#ui/icons/icons.ts';
import { useScrollFollow } from '#ui/list/useScrollFollow.ts';
import { LiveColumns } from '../panes/LiveColumns.tsx';
import { LiveEmptyState } from '../panes/LiveEmptyState.tsx';
import type { LiveTab } from '../panes/liveTab.ts';
import { PaneTabs, TabPanels } from '../panes/PaneTabs.tsx';
import { useLiveSplit } from '../panes/useLiveSplit.ts';
import { usePaneLabels } from '../panes/usePaneLabels.ts';
import { useTranscriptJump } from '../session/useTranscriptJump.ts';
import { LiveTranscriptPane } from '../transcript/LiveTranscriptPane.tsx';
import type { FrameContent } from './frameContent.ts';

interface FloatingPanesProps {
  /**
   * Undefined until the main window has sent its first frame; the panes then show that they are
   * connecting.
   */
  frame?: TranscriptFrame;
  content: FrameContent;
  hasColumns: boolean;
  mode: LiveTab;
  onModeChange: (mode: LiveTab) => void;
}

/** Shows the transcript and the summary of the main window's recording. */
export function FloatingPanes({
  frame,
  content,
  hasColumns,
  mode,
  onModeChange,
}: FloatingPanesProps) {
  const { t } = useTranslation();
  const labels = usePaneLabels();
  const { lines, interim, summary } = content;
  const isRecording = frame?.phase === 'recording';
  // Without a frame `isRecording` is false, so `frame.paused` is read only when there is a frame.
  const isLive = isRecording && !frame.paused;
  // A pause takes precedence over the other two titles. Without a frame the title is the
  // connecting text, during a recording the listening text, and with `paused` set the pause text
  // in either case.
  const waitingTitle = isRecording ? 'ui2.live.listening' : 'record.statusConnecting';
  const emptyTitle = frame?.paused ? 'microphone.paused' : waitingTitle;

  const split = useLiveSplit(0.5);
  const scrollRef = useRef<HTMLDivElement>(null);
  // The second argument is true only while there is neither a finished line nor a spoken one.
  const scrollFollow = useScrollFollow(scrollRef, lines.length === 0 && !interim);
  // Switches to the transcript tab, because in the tab layout the line to jump to may be on the
  // pane that isn't shown. `useCallback` keeps the function the same for as long as `onModeChange`
  // is.
  const [transcriptRef, jumpToSegment] = useTranscriptJump(
    useCallback(() => onModeChange('transcript'), [onModeChange]),
  );

  const transcript = (
    <LiveTranscriptPane
      ref={transcriptRef}
      segments={lines}
      partialSegment={interim}
      stats={frame}
      live={isLive}
      heardHere
      scrollRef={scrollRef}
      follow={scrollFollow}
      audioDropped={frame?.audioDropped}
      language={frame?.transcriptLanguage}
      empty={
        <LiveEmptyState
          glyph={<RecordingLevelMeter levels={[]} bars={5} />}
          title={t(emptyTitle)}
          hint={frame?.paused ? undefined : t('ui2.live.listeningHint')}
        />
      }
      footer={
        frame?.paused && (
          <>
            <PauseIcon size={14} />
            {t('microphone.paused')}
          </>
        )
      }
    />
  );
  // Gets the same `lines` as the transcript, so that a source in the summary refers to a segment
  // that the jump can look for there.
  const summaryColumn = (
    <LiveSummaryColumn
      summary={summary}
      segments={lines}
      live={isLive}
      onJumpToSegment={jumpToSegment}
    />
  );
  // Side by side, `mode` has no effect on what is shown, but it is kept for when the window
  // becomes narrow again.
  if (hasColumns) {
    return (
      <LiveColumns first={transcript} second={summaryColumn} label={labels.both} split={split} />
    );
  }
  return (
    <>
      <div className="flex">
        <PaneTabs tab={mode} onTabChange={onModeChange} labels={labels} />
      </div>
      <TabPanels tab={mode} panels={{ transcript, summary: summaryColumn }} />
    </>
  );
}
