import { formatClock } from '#i18n/formatClock.ts';
import type { ConferenceTranscriptQuote } from '../session/transcriptQuote.ts';

/** Shows a line of the transcript with its speaker and time. */
export function QuotedLine({
  quote: { speaker, start_ms, excerpt },
}: {
  quote: Pick<ConferenceTranscriptQuote, 'speaker' | 'start_ms' | 'excerpt'>;
}) {
  return (
    <span className="grid min-w-0 gap-0.5">
      <small>{[speaker, formatClock(start_ms / 1000)].filter(Boolean).join(' · ')}</small>
      <blockquote>{excerpt}</blockquote>
    </span>
  );
}
