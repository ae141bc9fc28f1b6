import type { ReactNode } from 'react';
import {
  type ConferencePanesInput,
  useConferencePanes,
} from '#features/live/conference/useConferencePanes.tsx';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceSidebarTab } from '../useConferenceSessionTab.ts';
import { type ConferenceMediaColumn, ConferenceSessionLayout } from './ConferenceSessionLayout.tsx';

interface ConferenceLiveWorkspaceProps extends ConferencePanesInput, ConferenceMediaColumn {
  schedule?: ReactNode;
  sidebarTab: ConferenceSidebarTab;
  onSidebarTabChange: (tab: ConferenceSidebarTab) => void;
}

/** A session while it runs: its picture, every word as it is said, and the summary that grows with them. */
export function ConferenceLiveWorkspace({
  media,
  mediaInfo,
  mediaFooter,
  schedule,
  sidebarTab,
  onSidebarTabChange,
  ...input
}: ConferenceLiveWorkspaceProps) {
  const { t } = useTranslation();
  const panes = useConferencePanes(input);
  const { segments, partial } = input.state;
  // It needs far more than the words do, which must not wait for it while they are read.
  const isSummaryDue = sidebarTab !== 'transcript' || segments.length > 0 || partial !== undefined;
  return (
    <ConferenceSessionLayout
      transcript={panes.transcript}
      summary={isSummaryDue && panes.summary}
      media={media}
      mediaInfo={mediaInfo}
      mediaFooter={mediaFooter}
      transcriptLabel={t('record.liveTranscript')}
      schedule={schedule}
      value={sidebarTab}
      onValueChange={onSidebarTabChange}
    />
  );
}
