/*
 * Combines the overview bar, the deadline summary, the goals themselves and the two dialogs that
 * change them. The goals come from the profile store, and one clock value is used for sorting,
 * counting and display, so these agree within a render. Whether tiles or the list appear depends
 * on the `list` prop, which the parent holds. Everything counted here covers only the goals loaded
 * so far.
 */
import { useState } from 'react';
import type { ProfileGoal } from '#features/profile/goal.ts';
import { useProfileStore } from '#features/profile/profileStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { PlusIcon, TargetIcon } from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { useEdited } from '#ui/saving/useEdited.ts';
import { GoalDeadlineDialog } from '../goals/GoalDeadlineDialog.tsx';
import { goalDueState, sortGoalsByDeadline } from '../goals/goalDue.ts';
import { GoalEditorSheet } from '../goals/GoalEditorSheet.tsx';
import { goalProgress } from '../goals/goalProgress.ts';
import { GoalsOverviewBar } from '../goals/GoalsOverviewBar.tsx';
import { GoalTiles } from '../goals/GoalTiles.tsx';
import { useGoalClock } from '../goals/useGoalClock.ts';
import { GoalList, type GoalListView, goalsAtOnce } from './GoalList.tsx';
import { useGoalStateFeedback } from './useGoalStateFeedback.ts';

/**
 * One shared array, so that a missing profile gives the same reference in every render. A literal
 * in the component would look like new goals each time.
 */
const noGoals: readonly ProfileGoal[] = [];
const tilesAtOnce = 10;

/**
 * `toSorted` returns a copy, so the array in the store keeps its order. Progress values of 10, 80
 * and 40 come out as 80, 40, 10.
 */
const furthestFirst = (goals: readonly ProfileGoal[]) =>
  goals.toSorted((one, other) => goalProgress(other) - goalProgress(one));

interface GoalsSectionProps {
  /** The filter of the goal list. Undefined while the goals are shown as tiles. */
  list?: GoalListView;
  /**
   * Called without a view to return to the tiles.
   */
  onList: (list?: GoalListView) => void;
}

/** Shows the user's goals, either as tiles or as a list. */
export function GoalsSection({ list, onList }: GoalsSectionProps) {
  const { t } = useTranslation();
  const goals = useProfileStore((store) => store.profile?.goals) ?? noGoals;
  const { hasMore } = useProfileStore((store) => store.goalsCursor);
  const loadingMore = useProfileStore((store) => store.loadingMoreGoals);
  const savingIds = useProfileStore((store) => store.savingIds);
  const now = useGoalClock(goals);
  const changeState = useGoalStateFeedback();
  // `opening` is the key of the editor sheet. When it changes, React mounts a new sheet, and no
  // input of the previous goal remains.
  const { opening, edited, edit: open, close } = useEdited<{ goal?: ProfileGoal }>();
  // Keeps the id and not the goal, so the dialog gets the current goal from the store in each
  // render. If that goal disappears, the lookup gives undefined.
  const [rescheduledId, setRescheduledId] = useState<string>();

  const sorted = sortGoalsByDeadline(goals, now);
  const count = (state: 'overdue' | 'soon') =>
    goals.filter((goal) => goalDueState(goal, now) === state).length;
  // The summary appears if either count is above 0. Its button opens the "overdue" filter if there
  // are overdue goals. With 0 overdue and 3 soon it opens "active", as the list has no filter for
  // goals that are due soon.
  const [overdue, soon] = [count('overdue'), count('soon')];
  // Marks counts as lower bounds while further pages exist: 2 overdue goals then read "2+".
  const more = hasMore ? '+' : '';
  // Without a goal this still opens an object, `{ goal: undefined }`. The sheet is open whenever
  // `edited` is defined, so this means a new goal, and only undefined means closed.
  const edit = (goal?: ProfileGoal) => open({ goal });
  const openList = (filter: GoalListView['filter']) => onList({ filter, shown: goalsAtOnce });

  // The list is tested before the empty case, so an opened list keeps its filter tabs even when
  // there are no goals.
  function content() {
    if (list) {
      return (
        <GoalList
          goals={sorted}
          now={now}
          view={list}
          onView={onList}
          changeState={changeState}
          onReschedule={({ goal_id }) => setRescheduledId(goal_id)}
          onEdit={edit}
        />
      );
    }
    if (goals.length === 0)
      return <EmptyState compact icon={TargetIcon} title={t('profile.noActiveGoals')} />;
    return (
      <GoalTiles goals={sorted} now={now} count={tilesAtOnce} busyIds={savingIds} onSelect={edit} />
    );
  }

  return (
    <PageSection
      title={t('profile.goalsTitle')}
      action={
        <Button variant="secondary" size="sm" onClick={() => edit()}>
          <PlusIcon size={15} />
          {t('profile.newGoal')}
        </Button>
      }
    >
      {goals.length > 0 && <GoalsOverviewBar goals={furthestFirst(goals)} />}
      <output className="flex flex-wrap items-center gap-x-3 text-sm text-muted empty:hidden">
        {loadingMore && <Spinner size={14} />}
        {overdue + soon > 0 && (
          <>
            {t('profile.goalDeadline.summary', {
              overdue: `${overdue}${more}`,
              soon: `${soon}${more}`,
            })}
            <Button
              variant="link"
              size="sm"
              onClick={() => openList(overdue > 0 ? 'overdue' : 'active')}
            >
              {t('profile.goalDeadline.review')}
            </Button>
          </>
        )}
      </output>
      {content()}
      {(list || goals.length > 0) && (
        <Button
          variant="link"
          size="sm"
          className="self-start"
          onClick={() => (list ? onList() : openList('active'))}
        >
          {list
            ? t('profile.backToRecent')
            : t('profile.viewAllGoalsCount', { count: `${goals.length}${more}` })}
        </Button>
      )}
      <GoalEditorSheet
        key={opening}
        goal={edited?.goal}
        open={edited !== undefined}
        onClose={close}
      />
      <GoalDeadlineDialog
        goal={goals.find(({ goal_id }) => goal_id === rescheduledId)}
        onUpdate={(patch) => changeState(rescheduledId!, patch)}
        onClose={() => setRescheduledId(undefined)}
      />
    </PageSection>
  );
}
