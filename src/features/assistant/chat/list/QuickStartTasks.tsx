/*
 * Lists quick start tasks as buttons under a heading and hands the picked task to the parent. It
 * keeps no state and renders the heading even for an empty list, so the caller decides whether to
 * show it at all.
 */
import { useTranslation } from '#texts/texts.ts';
import { WandSparklesIcon } from '#ui/icons/icons.ts';
import type { QuickStartTask } from './quickStartTasks.ts';

interface QuickStartTasksProps {
  tasks: QuickStartTask[];
  onPick: (task: QuickStartTask) => void;
  /** One below the other, without hints. */
  stacked?: boolean;
}

/** What a new conversation may begin with. */
export function QuickStartTasks({ tasks, onPick, stacked = false }: QuickStartTasksProps) {
  const { t } = useTranslation();
  // The key of a task is also part of its text keys: the label is `assistant.quickStart.` plus the
  // key, and the hint adds `Hint` to that. A new task therefore needs both texts.
  const title = t('assistant.quickStart.title');
  return (
    <section aria-label={title} className="grid w-full gap-2">
      <h2 className="flex items-center gap-1.5 px-1 text-xs text-muted">
        <WandSparklesIcon size={13} />
        {title}
      </h2>
      <div className={stacked ? 'grid gap-1.5' : 'grid gap-2 sm:grid-cols-2'}>
        {tasks.map((task) => (
          <button
            key={task.key}
            type="button"
            data-task={task.key}
            className="vl-chat-suggestion"
            onClick={() => onPick(task)}
          >
            <task.icon size={17} className="mt-0.5 shrink-0 text-accent" />
            <span className="grid min-w-0">
              <span className="font-medium">{t(`assistant.quickStart.${task.key}`)}</span>
              {!stacked && (
                <span className="text-xs text-muted">
                  {t(`assistant.quickStart.${task.key}Hint`)}
                </span>
              )}
            </span>
          </button>
        ))}
      </div>
    </section>
  );
}
