/*
 * Renders two cards side by side, one for goals and one for to-dos, that wrap into one column when
 * space is short. The component keeps no goals or to-dos of its own: both lists come in as props,
 * and a status change goes back to the parent as a whole new list. The parent has to store that
 * list and pass it down again before the change becomes visible. The buttons of the goals card
 * only show a toast.
 */
import type { Todo } from '#features/personal/todos/todo.ts';
import { TodoList } from '#features/personal/todos/TodoList.tsx';
import type { ProfileGoal } from '#features/profile/goal.ts';
import { GoalsOverviewBar } from '#features/profilePage/goals/GoalsOverviewBar.tsx';
import { GoalTiles } from '#features/profilePage/goals/GoalTiles.tsx';
import { useGoalClock } from '#features/profilePage/goals/useGoalClock.ts';
import { Button } from '#ui/base/Button.tsx';
import { ListChecksIcon, PlusIcon, TargetIcon } from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { useToast } from '#ui/toast/useToast.ts';

/**
 * Upper limit passed to the tile list; the overview bar above it still receives every goal.
 */
const tilesAtOnce = 10;

interface ActionsDemoProps {
  /** Whether the sample user is new and has only chosen goals so far. */
  isCold: boolean;
  goals: readonly ProfileGoal[];
  todos: readonly Todo[];
  /**
   * Receives the complete next list, not only the changed item, so the parent can store it as it
   * is.
   */
  onTodos: (todos: readonly Todo[]) => void;
}

/** Shows goals, and to-dos that can be completed. */
export function ActionsDemo({ isCold, goals, todos, onTodos }: ActionsDemoProps) {
  const showToast = useToast();
  const now = useGoalClock(goals);
  const setStatus = (todo: Todo, status: Todo['status']) =>
    onTodos(todos.map((each) => (each.todo_id === todo.todo_id ? { ...each, status } : each)));
  return (
    <div className="grid grid-cols-[repeat(auto-fit,minmax(min(100%,22rem),1fr))] gap-4">
      <PageSection
        className="vl-card p-4"
        title={
          <span className="flex items-center gap-2">
            <TargetIcon size={18} />
            {isCold ? '目标 · 刚设定' : '目标'}
          </span>
        }
        action={
          <Button variant="secondary" size="sm" onClick={() => showToast('演示：新建目标', 'info')}>
            <PlusIcon size={15} />
            新建
          </Button>
        }
      >
        <GoalsOverviewBar goals={goals} />
        <GoalTiles goals={goals} now={now} count={tilesAtOnce} />
        <Button
          variant="secondary"
          className="w-full"
          onClick={() => showToast('演示：查看全部目标', 'info')}
        >
          查看全部目标
        </Button>
      </PageSection>
      <PageSection
        className="vl-card p-4"
        title={
          <span className="flex items-center gap-2">
            <ListChecksIcon size={18} />
            {isCold ? '第一步' : '待办'}
          </span>
        }
        meta={`${todos.filter(({ status }) => status !== 'completed').length} 项进行中`}
      >
        <TodoList compact items={todos} busyIds={[]} onStatus={setStatus} />
      </PageSection>
    </div>
  );
}
