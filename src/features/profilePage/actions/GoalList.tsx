/*
 * Shows the goals of one filter as rows, a limited number at a time. The parent owns the filter
 * and that number, and gets a new view through `onView` whenever one of them changes. Filtering
 * covers only the goals that were passed in, so the button at the end may have to fetch another
 * page as well as reveal more rows. Changes run through the profile store, which also tells which
 * rows are busy.
 */
import type { ProfileGoal } from '#features/profile/goal.ts';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { useChangeWithErrorToast } from '#features/profile/useChangeWithErrorToast.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { TargetIcon } from '#ui/icons/icons.ts';
import { goalDueState } from '../goals/goalDue.ts';
import { GoalRow } from '../goals/GoalRow.tsx';
import type { ChangeGoalState } from './useGoalStateFeedback.ts';

/**
 * Both the first number of rows and the step by which it grows. Choosing another filter goes back
 * to it.
 */
export const goalsAtOnce = 20;

const filters = ['overdue', 'active', 'paused', 'completed'] as const;

/** The filter of the list, and the number of goals to show. */
export interface GoalListView {
  filter: (typeof filters)[number];
  shown: number;
}

interface GoalListProps {
  goals: readonly ProfileGoal[];
  now: number;
  view: GoalListView;
  onView: (view: GoalListView) => void;
  changeState: ChangeGoalState;
  onReschedule: (goal: ProfileGoal) => void;
  onEdit: (goal: ProfileGoal) => void;
}

export function GoalList({
  goals,
  now,
  view: { filter, shown },
  onView,
  changeState,
  onReschedule,
  onEdit,
}: GoalListProps) {
  const { t } = useTranslation();
  const withErrorToast = useChangeWithErrorToast();
  const { savingIds, savingResource, goalsCursor, loadingMoreGoals, loadMoreGoals, deleteGoal } =
    useProfileStore();
  // "overdue" is derived from the deadline and the clock, while the other filters compare the
  // stored status. An overdue goal with status "active" is therefore found under both tabs. A goal
  // without a status counts as active.
  const found = goals.filter((goal) =>
    filter === 'overdue'
      ? goalDueState(goal, now) === 'overdue'
      : (goal.status ?? 'active') === filter,
  );

  function showMore() {
    // Fetches a page only if no found goal is still hidden. With 35 found and 20 shown, the click
    // just reveals the other 15. The next click, with 40 allowed, loads. The new page may hold no
    // goal of this filter, and then the list doesn't grow.
    if (found.length <= shown) void loadMoreGoals();
    onView({ filter, shown: shown + goalsAtOnce });
  }

  return (
    <>
      <SegmentedTabs
        label={t('profile.goalStatus')}
        value={filter}
        tabs={filters.map((value) => ({
          value,
          label: t(
            value === 'overdue' ? 'profile.goalDeadline.overdue' : `labels.goalStatus.${value}`,
          ),
        }))}
        onChange={(chosen) => onView({ filter: chosen, shown: goalsAtOnce })}
      />
      {found.length === 0 ? (
        <EmptyState compact icon={TargetIcon} title={t('profile.noGoalsInStatus')} />
      ) : (
        <ul className="divide-y divide-line">
          {found.slice(0, shown).map((goal) => (
            <GoalRow
              key={goal.goal_id}
              goal={goal}
              now={now}
              pending={savingIds.includes(goal.goal_id)}
              canDelete={!savingResource}
              onUpdate={(patch) => void changeState(goal.goal_id, patch)}
              onReschedule={() => onReschedule(goal)}
              onEdit={() => onEdit(goal)}
              onDelete={() =>
                void withErrorToast(deleteGoal(goal.goal_id), t('common.deleteFailed'))
              }
            />
          ))}
        </ul>
      )}
      {(found.length > shown || goalsCursor.hasMore) && (
        <Button variant="secondary" loading={loadingMoreGoals} onClick={showMore}>
          {t('common.loadMore')}
        </Button>
      )}
    </>
  );
}
