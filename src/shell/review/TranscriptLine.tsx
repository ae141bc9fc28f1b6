/*
 * Draws one transcript segment: a small row with the speaker and the start time, and the text
 * below it. A cited line gets a highlight and a quote mark with a hidden label for screen readers.
 * Written text is rendered as Markdown, while recorded speech stays literal and gets a special
 * class if it is Japanese.
 */
import { formatClock } from '#i18n/formatClock.ts';
import { isJapanese } from '#i18n/hanFonts.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { EditableTranscriptSegment } from '#models/transcripts/editableTranscript.ts';
import { cn } from '#ui/base/cn.ts';
import { speakerLabel } from '#ui/environment/speakerLabel.ts';
import { QuoteIcon } from '#ui/icons/icons.ts';
import { MarkdownView } from '#ui/markdown/MarkdownView.tsx';

interface TranscriptLineProps {
  segment: EditableTranscriptSegment;
  cited: boolean;
  /** Whether the transcript contains times. */
  timed: boolean;
  /** Whether the line comes from a written text instead of a recording. */
  written: boolean;
  /** Undefined if there is no recording. */
  onPlay?: () => void;
}

/**
 * Without `onPlay`, a timed line still shows its time, but the button is disabled.
 */
export function TranscriptLine({ segment, cited, timed, written, onPlay }: TranscriptLineProps) {
  const { t } = useTranslation();
  // The clock takes seconds, so a start of 65000 ms is passed as 65.
  const time = formatClock(segment.start_ms / 1000);
  // The highlight depends on the presence of `data-cited`, whatever its value, so an uncited line
  // must have undefined here, not false.
  return (
    <div
      data-cited={cited || undefined}
      className="-mx-3 my-0.5 rounded-md px-3 py-1.5 data-cited:bg-accent-soft"
    >
      <div className="flex items-center gap-2 text-xs text-muted">
        {cited && (
          <span className="text-accent">
            <QuoteIcon size={12} />
            <span className="sr-only">{t('ui2.threadView.review.cited')}</span>
          </span>
        )}
        <span className="font-medium">
          {speakerLabel(segment.speaker_display_name ?? segment.speaker_id)}
        </span>
        {timed && (
          <button
            type="button"
            disabled={!onPlay}
            aria-label={t('ui2.threadView.review.playFrom', { time })}
            className="rounded-sm text-faint tabular-nums not-disabled:hover:text-accent"
            onClick={onPlay}
          >
            {time}
          </button>
        )}
      </div>
      {written ? (
        <MarkdownView
          markdown={segment.text}
          label={t('ui2.threadView.review.transcript')}
          className="[&>*]:text-sm"
        />
      ) : (
        <p className={cn('wrap-anywhere', isJapanese(segment.text) && 'vl-japanese')}>
          {segment.text}
        </p>
      )}
    </div>
  );
}
