/*
 * Shows the number of lines and, once at least one speaker is counted, the number of speakers.
 */
import { useTranslation } from '#texts/texts.ts';
import type { LiveTranscript } from './useLiveTranscript.ts';

/** How much was said, and by how many. */
export function TranscriptTotals({ transcript }: { transcript: LiveTranscript }) {
  const { t } = useTranslation();
  const { lineCount, totalSpeakerCount } = transcript;
  // Before the first line there is nothing to count, so no zero is shown.
  if (lineCount === 0) return null;
  return (
    <span className="text-xs text-muted tabular-nums">
      {t('record.transcriptLineCount', { n: lineCount })}
      {totalSpeakerCount > 0 &&
        ` · ${t('record.transcriptSpeakerCount', { n: totalSpeakerCount })}`}
    </span>
  );
}
