import { GoalsSection } from './GoalsSection.tsx';
import { TodosSection } from './TodosSection.tsx';

/** What the user wants to reach, and what is to be done for it. */
export const ProfileActionsTab = () => (
  <div className="grid grid-cols-[repeat(auto-fit,minmax(min(100%,22rem),1fr))] gap-x-10 gap-y-8">
    <GoalsSection />
    <TodosSection />
  </div>
);
