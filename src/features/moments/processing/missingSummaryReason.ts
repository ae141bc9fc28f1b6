import type { SummaryRun } from '#records/summary/run.ts';
import { t } from '#texts/texts.ts';
import type { Moment } from '#records/moments/moment.ts';

/** Why a run has left a moment without a summary, in the words of whoever knows best. */
export function missingSummaryReason({ processing_error }: Moment, run: SummaryRun): string {
  const otherwise = run.status === 'cancelled' ? 'errors.summaryCancelled' : 'errors.summaryFailed';
  return processing_error?.message || run.error?.message || t(otherwise);
}
