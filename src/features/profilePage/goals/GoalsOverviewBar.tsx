/*
 * Renders the average progress of the goals as a percentage, and below it a bar with one part per
 * goal. Both rest on goalProgress: overallProgress averages it for the figure, and each part of
 * the bar uses it as its fill width, so a half-done goal fills 50% of its own part.
 */
import type { ProfileGoal } from '#features/profile/goal.ts';
import { formatPercent } from '#i18n/formatPercent.ts';
import { useTranslation } from '#i18n/texts.ts';
import { goalProgress, overallProgress } from './goalProgress.ts';
import './goals.css';

/** Shows the overall progress in a bar, in which each goal has its own part. */
export function GoalsOverviewBar({ goals }: { goals: readonly ProfileGoal[] }) {
  const { t } = useTranslation();
  const percent = overallProgress(goals);
  // Completion is read from the status. An active goal at 12 of 12 fills its part but doesn't add
  // to this count.
  const count = {
    total: goals.length,
    completed: goals.filter(({ status }) => status === 'completed').length,
  };
  return (
    <div className="grid gap-2">
      <p className="flex flex-wrap items-baseline gap-x-2 text-sm text-muted">
        <strong className="text-2xl font-semibold text-ink tabular-nums">
          {formatPercent(percent)}
        </strong>
        {t('profile.goalsOverviewProgress')}
        <span className="ml-auto text-xs">{t('profile.goalsOverviewCount', count)}</span>
      </p>
      <div className="vl-goal-bar" aria-hidden>
        {goals.map((goal) => (
          <span key={goal.goal_id} data-status={goal.status}>
            <span style={{ width: `${goalProgress(goal) * 100}%` }} />
          </span>
        ))}
      </div>
    </div>
  );
}
