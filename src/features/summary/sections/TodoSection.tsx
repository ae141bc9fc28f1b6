/*
 * Lists the tasks of a section below a progress bar, each tied to its sources. The current tasks
 * and the ids of those being saved also go into a context around the shell, from which the task
 * items read the newest status. A tick travels the other way: the item reports a status, and this
 * component adds the ids of section and task before it calls the owner.
 */
import { useTranslation } from '#i18n/texts.ts';
import type { SummarySection, SummaryTask } from '#models/summary/records.ts';
import { SummarySectionShell } from '../card/SummarySectionShell.tsx';
import { EvidenceBlock } from '../evidence/EvidenceBlock.tsx';
import { DividedList } from '../text/DividedList.tsx';
import { SummaryProgressBar } from '../text/SummaryProgressBar.tsx';
import { TaskItem, TickedTasksContext } from './TaskItem.tsx';

/**
 * Needs both ids, because the items themselves know only the new status.
 */
export type ChangeTaskStatus = (
  sectionId: string,
  taskId: string,
  status: SummaryTask['status'],
) => void;

interface TodoSectionProps {
  section: SummarySection<'todo'>;
  /** Undefined if tasks can't be ticked. */
  onStatusChange?: ChangeTaskStatus;
  /** Ids of tasks whose change is being saved. */
  busyTaskIds?: readonly string[];
}

/** Shows tasks with the people responsible and the due dates. */
export function TodoSection({ section, onStatusChange, busyTaskIds = [] }: TodoSectionProps) {
  const { t } = useTranslation();
  const { tasks } = section;
  // Cancelled tasks count towards the total but not as completed. Of four tasks with two completed
  // and one cancelled, the count is "2/4". An empty section shows "0/0" and no progress bar.
  const completed = tasks.filter(({ status }) => status === 'completed').length;
  return (
    <TickedTasksContext value={{ tasks, busyTaskIds }}>
      <SummarySectionShell section={section} count={`${completed}/${tasks.length}`}>
        {tasks.length > 0 && (
          <SummaryProgressBar
            value={completed}
            total={tasks.length}
            label={t('labels.taskStatus.completed')}
          />
        )}
        <DividedList>
          {tasks.map((task, index) => (
            <EvidenceBlock key={task.id} sources={task.sources}>
              <TaskItem
                task={task}
                index={index}
                onChange={
                  onStatusChange && ((status) => onStatusChange(section.id, task.id, status))
                }
              />
            </EvidenceBlock>
          ))}
        </DividedList>
      </SummarySectionShell>
    </TickedTasksContext>
  );
}
