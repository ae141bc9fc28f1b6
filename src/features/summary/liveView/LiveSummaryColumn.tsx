/*
 * Shows the live summary in a `LivePaneFrame`. `useLiveSummary` derives the presentation, the
 * scroll handling and whether there is content, which decides between the summary and a
 * placeholder. The frame gets the scroll ref and handlers from the same hook, so that the button
 * for the latest text appears when the reader isn't at the bottom.
 */
import { memo, type ReactNode } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { LatestButton, LivePaneFrame } from '#ui/pane/LivePaneFrame.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import type { LiveSummaryPresentation } from './presentation.ts';
import { SummaryContent } from './SummaryContent.tsx';
import { type LiveSummaryInput, useLiveSummary } from './useLiveSummary.ts';

const tones = { normal: '', warning: 'text-warn', danger: 'text-danger' };

function Meta({ presentation: { labels, tone } }: { presentation: LiveSummaryPresentation }) {
  const { t } = useTranslation();
  // Only the first label is shown, in the colour of the tone. Without labels nothing is rendered.
  return labels[0] && <span className={cn(tones[tone])}>{t(labels[0])}</span>;
}

/** Widths of the placeholder's lines in percent. The first line of each group looks like a heading. */
const outline = [
  [44, 92, 78, 64],
  [36, 86, 70],
];

/**
 * Shows a placeholder without animation, because an animation would keep the browser busy for as long as nobody speaks.
 */
function Placeholder() {
  const { t } = useTranslation();
  return (
    <div className="grid gap-6 py-1 [--vl-skeleton-light:none]">
      <p className="text-sm text-muted">{t('ui2.live.summaryWaiting')}</p>
      {outline.map((widths, group) => (
        <div key={group} aria-hidden className="grid gap-2.5 opacity-70">
          {widths.map((width, bar) => (
            <div key={bar} style={{ width: `${width}%` }}>
              <Skeleton className={bar === 0 ? 'mb-1 h-4' : 'h-2.5'} />
            </div>
          ))}
        </div>
      ))}
    </div>
  );
}

/**
 * Props not declared here go on to `useLiveSummary` unchanged, through the rest parameter of the
 * component.
 */
interface LiveSummaryColumnProps extends LiveSummaryInput {
  onJumpToSegment?: (segmentId: string) => void;
  actions?: ReactNode;
  /**
   * Only a missing title is replaced by the default; an empty string is kept.
   */
  title?: string;
  /**
   * Stands above the summary and is shown even if there is neither content nor a placeholder.
   */
  notice?: ReactNode;
}

/** Shows the summary of a running recording as a column of the page. */
export const LiveSummaryColumn = memo(function LiveSummaryColumn({
  onJumpToSegment,
  actions,
  title,
  notice,
  ...input
}: LiveSummaryColumnProps) {
  const { t } = useTranslation();
  const shown = useLiveSummary(input);
  const { follow, hasContent, presentation } = shown;
  // Once the recording is no longer live or the summary is final, nothing more is awaited, so an
  // empty summary then shows no placeholder.
  const isComing = input.live && !input.summary.final;
  return (
    <LivePaneFrame
      title={title ?? t('record.liveSummary')}
      meta={<Meta presentation={presentation} />}
      actions={actions}
      scrollRef={shown.scrollRef}
      onScroll={follow.onScroll}
      onWheelCapture={follow.onWheelCapture}
      latest={
        hasContent &&
        !follow.atBottom && (
          <LatestButton label={t('ui2.live.backToLatest')} onClick={follow.scrollToBottom} />
        )
      }
    >
      {notice}
      {hasContent ? (
        <SummaryContent shown={shown} onJumpToSegment={onJumpToSegment} />
      ) : (
        isComing && <Placeholder />
      )}
    </LivePaneFrame>
  );
});
