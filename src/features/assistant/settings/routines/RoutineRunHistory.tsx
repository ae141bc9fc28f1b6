/*
 * Shows the earlier runs of one routine as a small panel: a header with an optional link to the
 * result thread, and below it the list of runs. LoadedView takes the loading state and hands over
 * the items once there are some to draw, so the empty list is a case of its own inside the
 * callback. Run then draws one line for each item.
 */
import { Link } from 'react-router';
import { formatDateTime } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { Badge } from '#ui/common/Badge.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import type { RoutineRun } from '../records.ts';
import type { RoutineRuns } from './useRoutineRuns.ts';

interface RoutineRunHistoryProps {
  runs: RoutineRuns;
  /** The id of the thread that receives the results. */
  threadId?: string;
}

/**
 * Without a `threadId` the link is left out, because there is no thread that it could lead to.
 */
export function RoutineRunHistory({ runs, threadId }: RoutineRunHistoryProps) {
  const { t } = useTranslation();
  const title = t('assistant.settings.routines.runs');
  return (
    <section aria-label={title} className="mt-3 rounded-md bg-surface p-3">
      <header className="mb-2 flex items-center justify-between gap-3 text-xs">
        <h3 className="font-semibold text-muted">{title}</h3>
        {threadId && (
          <Link to={appRoutes.chatThread(threadId)} className="vl-reach text-accent">
            {t('assistant.settings.routines.viewResult')}
          </Link>
        )}
      </header>
      <LoadedView
        loaded={runs}
        variant="inline"
        message={t('assistant.settings.routines.runsFailed')}
        placeholder={<Skeleton className="h-5" />}
      >
        {(items) =>
          items.length === 0 ? (
            <p className="text-muted">{t('assistant.settings.routines.runsEmpty')}</p>
          ) : (
            <ol className="grid gap-1.5">
              {items.map((run) => (
                <Run key={run.run_id} run={run} />
              ))}
            </ol>
          )
        }
      </LoadedView>
    </section>
  );
}

/**
 * A start time that formats to an empty text appears as a dash. The reason appears for skipped
 * runs alone, so a failed run shows just its red badge.
 */
function Run({ run: { status, started_at, trigger, reason } }: { run: RoutineRun }) {
  const { t } = useTranslation();
  // A trigger without a translation is shown as its raw value instead of a missing key.
  const startedBy = t(`assistant.settings.routines.runTrigger.${trigger}`, {
    defaultValue: trigger,
  });
  return (
    <li className="flex flex-wrap items-center gap-x-3 gap-y-1">
      <Badge tone={status === 'failed' ? 'danger' : 'neutral'}>
        {t(`assistant.settings.routines.status.${status}`)}
      </Badge>
      <span className="tabular-nums">{formatDateTime(started_at) || '—'}</span>
      <span className="text-muted">{startedBy}</span>
      {status === 'skipped' && reason && <span className="text-muted">{reason}</span>}
    </li>
  );
}
