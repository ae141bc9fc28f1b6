/*
 * Lays out the live transcript and summary of a shared recording as two scrolling panes. Both are
 * described once in `panes`, and the screen width decides whether both or only the one of the
 * current tab are rendered. The tab is owned by the parent: clicks and scrolling back both report
 * to it through `onTabChange`, and the choice returns as a prop.
 */
import { LiveSummaryBlocks } from '#features/summary/liveView/LiveSummaryBlocks.tsx';
import { useTranslation } from '#i18n/texts.ts';
import type { EditableTranscript } from '#models/transcripts/editableTranscript.ts';
import { useMediaQuery } from '#ui/environment/mediaQuery.ts';
import { PersonToneProvider } from '#ui/environment/PersonToneProvider.tsx';
import { speakerLabel } from '#ui/environment/speakerLabel.ts';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { AutoWindowedList } from '#ui/list/AutoWindowedList.tsx';
import { LiveSharePane } from './LiveSharePane.tsx';
import { LiveShareUtterance } from './LiveShareUtterance.tsx';
import { NewLinesAnnouncement } from './NewLinesAnnouncement.tsx';
import type { ShareTabs } from './shareTabs.ts';
import { useReadingPlace } from './useReadingPlace.ts';

interface LiveSharePanesProps extends ShareTabs {
  /**
   * Null or without segments, it makes the transcript pane show its waiting text.
   */
  transcript: EditableTranscript | null;
  /** Summary of the recording so far. */
  markdown: string;
  /** Whether the recording has failed, so that its summary will never be written. */
  isFailed: boolean;
}

/**
 * Shows the live transcript and the live summary of a shared recording: side by side, or as tabs on a narrow screen.
 */
export function LiveSharePanes({
  transcript,
  markdown,
  isFailed,
  tab: chosen,
  onTabChange,
  placeRef,
}: LiveSharePanesProps) {
  const { t } = useTranslation();
  // Nothing chosen means the transcript here, but `useReadingPlace` gets the raw choice, so it can
  // tell a default from a decision of the guest.
  const tab = chosen ?? 'transcript';
  useReadingPlace({ tab: chosen, placeRef });
  const isWide = useMediaQuery('(min-width: 60rem)');
  const segments = transcript?.segments ?? [];
  // The names go through `speakerLabel` just as in each utterance, so that the tone provider knows
  // them by the same labels.
  const speakers = segments.map((segment) => speakerLabel(segment.speaker_display_name));

  // Scrolling up in a pane counts as choosing its tab. This also works on a wide screen, where
  // there are no tabs to click.
  const panes = {
    transcript: (
      <LiveSharePane
        title={t('record.liveTranscript')}
        content={transcript}
        isEmpty={segments.length === 0}
        emptyText={t('liveShare.waiting')}
        onReadBack={() => onTabChange('transcript')}
      >
        <PersonToneProvider names={speakers}>
          <AutoWindowedList
            items={segments}
            itemKey={({ segment_id }) => segment_id}
            renderItem={(segment) => <LiveShareUtterance segment={segment} />}
          />
        </PersonToneProvider>
      </LiveSharePane>
    ),
    summary: (
      <LiveSharePane
        title={t('record.liveSummary')}
        content={markdown}
        isEmpty={markdown.trim() === ''}
        emptyText={t(isFailed ? 'detail.summaryFailedTitle' : 'liveShare.waiting')}
        onReadBack={() => onTabChange('summary')}
      >
        <LiveSummaryBlocks blocks={[]} markdown={markdown} />
      </LiveSharePane>
    ),
  };
  // The height is the window's minus 20rem, but at least 24rem. With 16px per rem, a window of
  // 800px gives 480px, and one of 600px gives 384px instead of 280px. The announcement stands
  // outside the panes, so new lines are read aloud even while the summary tab is open.
  return (
    <div className="flex h-[max(24rem,calc(100dvh-20rem))] flex-col gap-3">
      <NewLinesAnnouncement transcript={transcript} />
      {!isWide && (
        <SegmentedTabs
          label={t('share.content')}
          value={tab}
          onChange={onTabChange}
          tabs={[
            { value: 'transcript', label: t('detail.transcriptTab') },
            { value: 'summary', label: t('detail.summaryTab') },
          ]}
        />
      )}
      {isWide ? (
        <div className="grid min-h-0 flex-1 grid-cols-2 gap-4">
          {panes.transcript}
          {panes.summary}
        </div>
      ) : (
        <div role="tabpanel" className="min-h-0 flex-1">
          {panes[tab]}
        </div>
      )}
    </div>
  );
}
