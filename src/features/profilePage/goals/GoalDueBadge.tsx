import { useTranslation } from '#i18n/texts.ts';
import type { goalDueState } from './goalDue.ts';
import './goals.css';

/** Marks a goal that is overdue or due soon. */
export function GoalDueBadge({ state }: { state: ReturnType<typeof goalDueState> }) {
  const { t } = useTranslation();
  if (state !== 'overdue' && state !== 'soon') return null;
  return (
    <span className="vl-goal-badge" data-due={state}>
      {t(`profile.goalDeadline.${state}`)}
    </span>
  );
}
