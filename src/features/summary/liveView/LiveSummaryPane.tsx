import { memo, type ReactNode } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { FileTextIcon } from '#ui/icons/icons.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { GrowingText } from '#ui/pane/GrowingText.tsx';
import { ScrollToEndButton } from '#ui/pane/ScrollToEndButton.tsx';
import { SummarySkeleton } from '../SummarySkeleton.tsx';
import { type LiveSummaryInput, useLiveSummary } from './useLiveSummary.ts';

/** Loaded separately, because a summary needs much more code than the transcript, which should appear at once. */
const SummaryContent = lazyPart(
  'live-summary',
  async () => (await import('./SummaryContent.tsx')).SummaryContent,
  () => <SummarySkeleton />,
);

interface LiveSummaryPaneProps extends LiveSummaryInput {
  onJumpToSegment?: (segmentId: string) => void;
  title?: string;
  /** Text for an empty summary. An empty string shows no text. */
  pendingLabel?: string;
  status?: ReactNode;
  action?: ReactNode;
  /** Whether the pane looks like a card. */
  surface?: boolean;
  /** A `workspace` pane scrolls by itself. A `document` pane grows with its content. */
  variant?: 'workspace' | 'document';
}

/** Shows the summary of a recording that others make, or that has just ended. */
export const LiveSummaryPane = memo(function LiveSummaryPane({
  onJumpToSegment,
  title,
  pendingLabel,
  status,
  action,
  surface = true,
  variant = 'workspace',
  ...input
}: LiveSummaryPaneProps) {
  const { t } = useTranslation();
  const shown = useLiveSummary(input);
  const { follow, hasContent, attention, scrollRef } = shown;
  const isComing = input.live && !input.summary.final;
  const isWorkspace = variant === 'workspace';
  const pending = pendingLabel ?? t('record.liveSummaryPending');

  const empty = pending !== '' && <EmptyState compact icon={FileTextIcon} title={pending} />;
  const content = hasContent ? (
    <SummaryContent shown={shown} onJumpToSegment={onJumpToSegment} />
  ) : (
    (isComing && (
      // No animation, because an animation would keep the browser busy for as long as nobody speaks.
      <div className="contents [--vl-skeleton-light:none]">
        <SummarySkeleton />
      </div>
    )) ||
    empty
  );
  return (
    <section
      className={cn(
        'relative flex min-h-0 flex-col',
        surface && 'vl-card',
        isWorkspace && 'h-full',
      )}
    >
      {(isWorkspace || title) && (
        <header className="flex flex-wrap items-center gap-3 px-4 py-3">
          <span
            aria-hidden
            className={cn('size-2 rounded-full', attention ? 'bg-warn' : 'bg-accent')}
          />
          <h2 className="text-sm font-semibold">{title || t('record.liveSummary')}</h2>
          {action && <div className="ml-auto flex">{action}</div>}
        </header>
      )}
      {status && <div className="border-line px-4 py-2 not-first:border-t">{status}</div>}
      {isWorkspace ? (
        <GrowingText
          scrollRef={scrollRef}
          onScroll={follow.onScroll}
          onWheelCapture={follow.onWheelCapture}
        >
          {content}
        </GrowingText>
      ) : (
        <div className={cn(surface && 'px-4 pb-4')}>{content}</div>
      )}
      {isWorkspace && hasContent && !follow.atBottom && (
        <ScrollToEndButton onClick={follow.scrollToBottom} />
      )}
    </section>
  );
});
