import type { GoalListView } from './GoalList.tsx';
import { GoalsSection } from './GoalsSection.tsx';
import { TodosSection } from './TodosSection.tsx';

/** What the user has expanded. Kept while another tab of the page is shown. */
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
