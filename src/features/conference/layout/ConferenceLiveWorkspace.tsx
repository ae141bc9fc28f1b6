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

/** Shows a session during its broadcast, with the picture, the live transcript and the growing summary. */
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
  // While the transcript is shown, load the summary only after the first transcript line.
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
