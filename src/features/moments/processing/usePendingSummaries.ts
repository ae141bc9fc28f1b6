import { useEffect, useEffectEvent } from 'react';
import { ifFree } from '#base/locks.ts';
import { pollWhileOnline } from '#base/pollWhileOnline.ts';
import { t } from '#i18n/texts.ts';
import { onNewMoment } from '#models/moments/newMoments.ts';
import { pendingSummaries } from '#models/moments/pendingSummaries.ts';
import { openAppPath } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { summarizePendingMoments } from './requestSummary.ts';

const intervalMs = 30_000;

/**
 * Summarises moments whose processing could not be requested earlier. Only one window does this at a time. Failures are
 * shown in a toast.
 */
export function usePendingSummaries(userId?: number): void {
  const report = useErrorToast();
  const reportFailure = useEffectEvent((momentId: number, failure: unknown) => {
    const view = {
      label: t('common.view'),
      onClick: () => openAppPath(appRoutes.moment(momentId)),
    };
    report(failure, { message: t('record.savedProcessingFailed'), action: view });
  });
  useEffect(() => {
    if (userId === undefined) return undefined;
    async function summarizePending(): Promise<void> {
      if (pendingSummaries().length === 0) return;
      await ifFree('vorlane-moments-to-sum-up', () => summarizePendingMoments(reportFailure));
    }
    const stops = [
      pollWhileOnline(summarizePending, intervalMs),
      // Ignore a failure here, because the next poll repeats the attempt.
      onNewMoment(() => void summarizePending().catch(() => {})),
    ];
    return () => stops.forEach((stop) => stop());
  }, [userId]);
}
