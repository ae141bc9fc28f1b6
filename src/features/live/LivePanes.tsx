/*
 * Draws the transcript and the summary of a session as two panes that scroll separately, one above
 * the other on narrow screens and side by side from the `md` width. Both get their content from
 * the props alone, and each shows a placeholder while its content is empty.
 */
import '#base/unbuilt.ts';
import { useRef } from 'react';
import type { LiveTranscriptSegment } from '#features/realtime/events/liveTranscriptSegment.ts';
import { MarkdownView } from '#features/summary/markdown/MarkdownView.tsx';
import { formatClock } from '#texts/formatClock.ts';
import { useTranslation } from '#texts/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { AudioLinesIcon, SparklesIcon } from '#ui/icons/icons.ts';
import { useScrollFollow } from '#ui/list/useScrollFollow.ts';
import { WindowedList } from '#ui/list/WindowedList.tsx';

interface LivePanesProps {
  /**
   * In the order in which they are shown. The `id` of a line serves as its key in the list, so it
   * must be unique.
   */
  lines: readonly LiveTranscriptSegment[];
  /** In Markdown. */
  summary: string;
}

/**
 * The section scrolls, not the list inside it, so `useScrollFollow` gets the section's ref and its
 * scroll and wheel events. `formatClock` is given seconds: a `start_ms` of 65000 is passed on as
 * 65, and a line without a start time counts as 0. Lines that are still partial are muted.
 */
function Transcript({ lines }: Pick<LivePanesProps, 'lines'>) {
  const { t } = useTranslation();
  const pane = useRef<HTMLElement>(null);
  const { onScroll, onWheelCapture } = useScrollFollow(pane, lines.length === 0);
  return (
    <section
      ref={pane}
      aria-label={t('ui2.threadView.review.transcript')}
      className="min-h-0 overflow-y-auto rounded-lg border border-line bg-panel p-4"
      onScroll={onScroll}
      onWheelCapture={onWheelCapture}
    >
      {lines.length === 0 ? (
        <EmptyState compact icon={AudioLinesIcon} title={t('ui2.shell.meeting.notReady')} />
      ) : (
        <WindowedList
          items={lines}
          itemKey={({ id }) => id}
          expectedHeight={52}
          renderItem={(line) => (
            <div className={cn('flex gap-3 py-2', line.partial && 'text-muted')}>
              <span className="w-10 shrink-0 pt-0.5 text-xs text-faint tabular-nums">
                {formatClock((line.start_ms ?? 0) / 1000)}
              </span>
              <p className="min-w-0 wrap-anywhere">
                {line.speaker && <b className="mr-2 font-medium">{line.speaker}</b>}
                {line.text}
              </p>
            </div>
          )}
        />
      )}
    </section>
  );
}

/** What is being said, and beside it what has been said so far in short. */
export function LivePanes({ lines, summary }: LivePanesProps) {
  // `min-h-0` lets the grid become smaller than its content within a flex column. Without it, long
  // text would stretch the grid instead of scrolling inside the panes.
  const { t } = useTranslation();
  return (
    <div className="grid min-h-0 flex-1 grid-rows-2 gap-3 md:grid-cols-2 md:grid-rows-1">
      <Transcript lines={lines} />
      <section
        aria-label={t('ui2.threadView.review.summary')}
        className="min-h-0 overflow-y-auto rounded-lg border border-line bg-panel p-4"
      >
        {summary ? (
          <MarkdownView markdown={summary} label={t('ui2.threadView.review.summary')} />
        ) : (
          <EmptyState compact icon={SparklesIcon} title={t('record.summaryNotReady')} />
        )}
      </section>
    </div>
  );
}
