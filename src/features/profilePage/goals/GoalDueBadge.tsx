import { useTranslation } from '#i18n/texts.ts';
import type { goalDueState } from './goalDue.ts';
import './goals.css';

/** Says that the time of a goal is over, or nearly so. */
export function GoalDueBadge({ state }: { state: ReturnType<typeof goalDueState> }) {
  const { t } = useTranslation();
  if (state !== 'overdue' && state !== 'soon') return null;
  return (
    <span className="vl-goal-badge" data-due={state}>
      {t(`profile.goalDeadline.${state}`)}
    </span>
  );
}
