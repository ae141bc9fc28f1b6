import type { GoalListView } from './GoalList.tsx';
import { GoalsSection } from './GoalsSection.tsx';
import { TodosSection } from './TodosSection.tsx';

/** The lists that the user has expanded. They stay expanded while the user looks at another tab. */
export interface OpenedActions {
  goals?: GoalListView;
  completedTodos: boolean;
}

interface ProfileActionsTabProps {
  opened: OpenedActions;
  onOpened: (opened: OpenedActions) => void;
}

/** Shows the user's goals and todos. */
export const ProfileActionsTab = ({ opened, onOpened }: ProfileActionsTabProps) => (
  <div className="grid grid-cols-[repeat(auto-fit,minmax(min(100%,22rem),1fr))] gap-x-10 gap-y-8">
    <GoalsSection list={opened.goals} onList={(goals) => onOpened({ ...opened, goals })} />
    <TodosSection
      showsCompleted={opened.completedTodos}
      onShowCompleted={(completedTodos) => onOpened({ ...opened, completedTodos })}
    />
  </div>
);
