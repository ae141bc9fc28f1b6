/*
 * Explains why a summary is missing: with the moment's error, else the run's, else a general text.
 * Empty messages are passed over.
 */
import { t } from '#i18n/texts.ts';
import type { Moment } from '#models/moments/moment.ts';
import type { SummaryRun } from '#models/summary/run.ts';

export function missingSummaryReason({ processing_error }: Moment, run: SummaryRun): string {
  const otherwise = run.status === 'cancelled' ? 'errors.summaryCancelled' : 'errors.summaryFailed';
  return processing_error?.message || run.error?.message || t(otherwise);
}
