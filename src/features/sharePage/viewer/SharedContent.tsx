import { useMemo, useState } from 'react';
import { useSourceJump } from '#features/moments/playback/useSourceJump.ts';
import { TranscriptPanel } from '#features/moments/transcript/TranscriptPanel.tsx';
import { ExecutiveBriefCard } from '#features/summary/brief/ExecutiveBriefCard.tsx';
import { SummaryDocumentCard } from '#features/summary/card/SummaryDocumentCard.tsx';
import { SourceJumpProvider } from '#features/summary/evidence/SourceJumpProvider.tsx';
import { useTranslation } from '#i18n/texts.ts';
import type { SharedMomentView } from '#models/shares/shareMappers.ts';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { isPageBusy } from '#ui/environment/isPageBusy.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { FileTextIcon } from '#ui/icons/icons.ts';
import { MarkdownView } from '#ui/markdown/MarkdownView.tsx';
import { refetchShare, type OpenLink } from '../refetchShare.ts';
import { plainTranscriptMarkdown } from './plainTranscriptMarkdown.ts';
import type { ShareTab, ShareTabs } from './shareTabs.ts';
import { useReadingPlace } from './useReadingPlace.ts';

interface SharedContentProps extends ShareTabs {
  share: SharedMomentView;
  link?: OpenLink;
  /** Plays the recording from a time in milliseconds. */
  seek?: (time: number) => void;
  playedSegmentId?: string;
}

/** Ignores new content if the guest has selected text or opened a dialog while it was loading. */
const unlessBusy = (link: OpenLink): OpenLink => ({
  ...link,
  onChange: (share) => isPageBusy() || link.onChange(share),
});

const hasText = ({ text = '' }: { text?: string }): boolean => text.trim() !== '';

/** Loads the link again when the guest returns to the page, and every minute until there is a summary. */
const useCurrentContent = (link: OpenLink | undefined, hasSummary: boolean) =>
  useRevalidation(async () => link && refetchShare(unlessBusy(link)), {
    canRefresh: () => !isPageBusy(),
    // The guest may open the link right after the meeting.
    eachMinute: !hasSummary,
  });

function Summary({ share, token }: { share: SharedMomentView; token?: string }) {
  const { moment, summary_document: document, executive_brief: brief } = share;
  // Keep the same element. A new one would make the whole summary render again whenever the player reaches another
  // line.
  const picture = useMemo(
    () => token && brief && <ExecutiveBriefCard shareToken={token} initialBrief={brief} />,
    [token, brief],
  );
  return (
    <SummaryDocumentCard
      layout="single"
      document={document ?? undefined}
      summary={moment.summary}
      leadingSection={picture}
    />
  );
}

interface TranscriptProps extends Omit<SharedContentProps, 'link' | keyof ShareTabs> {
  /** The text of a shared note. Empty for a recording. */
  written: string;
}

function Transcript({ share, written, seek, playedSegmentId }: TranscriptProps) {
  const { t } = useTranslation();
  if (written) return <MarkdownView markdown={written} label={t('detail.textTab')} />;
  return (
    <TranscriptPanel
      documentLayout
      sources={share.moment.sources}
      editable={share.transcript}
      onSeekRecording={seek}
      activeSegmentId={playedSegmentId}
    />
  );
}

/** Shows the summary and the transcript of a shared moment. */
export function SharedContent({
  share,
  link,
  seek,
  playedSegmentId,
  tab: chosen,
  onTabChange,
  placeRef,
}: SharedContentProps) {
  const { t } = useTranslation();
  const { moment, summary_document: document, transcript, executive_brief: brief } = share;
  const hasTranscript =
    moment.sources.some(hasText) || (transcript?.segments.some(hasText) ?? false);
  const hasSummary =
    hasText({ text: moment.summary }) || Boolean(document?.sections.length || (link && brief));
  useCurrentContent(link, hasSummary);
  const written = plainTranscriptMarkdown(share);
  // Shown until the guest chooses a tab. A summary that is written later doesn't replace the note that the guest reads.
  const [first] = useState<ShareTab>(written && !hasSummary ? 'transcript' : 'summary');
  const tab = hasTranscript ? (chosen ?? first) : 'summary';
  useReadingPlace({ tab, placeRef });
  const jump = useSourceJump({
    enabled: hasTranscript,
    ready: true,
    reveal: () => onTabChange('transcript'),
  });

  const panels = {
    summary: hasSummary ? (
      <Summary share={share} token={link?.token} />
    ) : (
      <EmptyState icon={FileTextIcon} title={t('share.noSummary')} />
    ),
    transcript: (
      <Transcript share={share} written={written} seek={seek} playedSegmentId={playedSegmentId} />
    ),
  };
  return (
    <SourceJumpProvider jump={jump ?? null}>
      {hasTranscript && (
        <SegmentedTabs
          label={t('share.content')}
          value={tab}
          onChange={onTabChange}
          tabs={[
            { value: 'summary', label: t('detail.summaryTab') },
            { value: 'transcript', label: t(written ? 'detail.textTab' : 'detail.transcriptTab') },
          ]}
        />
      )}
      <section key={tab}>{panels[tab]}</section>
    </SourceJumpProvider>
  );
}
