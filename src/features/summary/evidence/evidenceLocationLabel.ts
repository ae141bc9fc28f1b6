/*
 * Chooses the words by the kind of position: a clock time for a recording, otherwise the start
 * offset, or undefined without a locator.
 */
import { formatClock } from '#texts/formatClock.ts';
import type { Translate } from '#texts/texts.ts';
import type { EvidenceSource } from '#records/summary/records.ts';

/** Where a piece of evidence stands, in words. */
export function evidenceLocationLabel(
  { locator }: EvidenceSource,
  t: Translate,
): string | undefined {
  // The position is in milliseconds and is passed on in seconds: 65000 becomes 65.
  if (locator?.kind === 'transcript')
    return t('summary.recordingEvidence', { time: formatClock(locator.start_ms / 1000) });
  return locator && t('summary.textEvidence', { offset: locator.start_offset });
}
