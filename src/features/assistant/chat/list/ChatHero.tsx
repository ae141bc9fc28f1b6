/*
 * Renders the welcome of an empty thread from its props alone: artwork, a heading, starter
 * questions and, if there are tasks, the quick starts. A picked question or task goes straight to
 * the parent, and `compact` both drops the skin slot and stacks the tasks.
 */
import { useTranslation } from '#texts/texts.ts';
import { QuendrelCube } from '#ui/brand/QuendrelCube.tsx';
import { SkinSlot } from '#ui/slots/SkinSlot.tsx';
import type { QuickStartTask } from './quickStartTasks.ts';
import { QuickStartTasks } from './QuickStartTasks.tsx';
import { StarterQuestions } from './StarterQuestions.tsx';

interface ChatHeroProps {
  compact: boolean;
  userName: string;
  tasks: QuickStartTask[];
  onTask: (task: QuickStartTask) => void;
  onQuestion: (question: string, starterId: string) => void;
}

const art = <QuendrelCube className="size-19" phase={23} />;

/** Welcomes the user to a thread in which nothing has been said. */
export function ChatHero({ compact, userName, tasks, onTask, onQuestion }: ChatHeroProps) {
  const { t } = useTranslation();
  // A name made only of spaces becomes an empty string here, which selects the heading without a
  // name.
  const name = userName.trim();
  return (
    <div className="vl-chat-welcome">
      {compact ? art : <SkinSlot name="empty.chat" size={120} fallback={art} />}
      <h1 className="text-center text-2xl font-semibold text-balance">
        {name ? t('chat.heroTitleNamed', { name }) : t('chat.heroTitle')}
      </h1>
      <StarterQuestions onPick={onQuestion} />
      {tasks.length > 0 && <QuickStartTasks tasks={tasks} stacked={compact} onPick={onTask} />}
    </div>
  );
}
