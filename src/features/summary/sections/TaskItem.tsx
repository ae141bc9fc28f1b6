/*
 * Shows one task as a tick button beside its editable texts, with tags for status, person, due
 * date and external link below. The task itself comes in as a prop, but its status is looked up by
 * id in a context, so a tick can show up without new props. A click doesn't change anything here:
 * it passes the wanted status to the callback, and the new look follows when the context delivers
 * the new status.
 */
import { createContext, useContext } from 'react';
import { isHttpUrl } from '#base/isHttpUrl.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { SummaryTask } from '#models/summary/records.ts';
import { cn } from '#ui/base/cn.ts';
import { useIsPast } from '#ui/environment/useIsPast.ts';
import { CompletionIcon } from '#ui/motion/CompletionIcon.tsx';
import { AnnotatedField } from '../text/AnnotatedField.tsx';
import { EditableSummaryField } from '../text/EditableSummaryField.tsx';
import { InlineSummaryText } from '../text/InlineSummaryText.tsx';
import { ParticipantChip } from '../text/ParticipantChip.tsx';
import { formatSummaryDate } from '../text/summaryDates.ts';
import { ToneChip } from '../text/ToneChip.tsx';

/** Whether no more work is needed. */
const isSettled = ({ status }: SummaryTask): boolean =>
  status === 'completed' || status === 'cancelled';

/**
 * The record's own type without null and undefined, since the link is rendered only after a check
 * that the task has one.
 */
type ExternalTask = NonNullable<SummaryTask['external_task']>;

/** Shows a link to the task in another service. Its address can't be trusted, so only web addresses become links. */
function ExternalLink({ provider, uri }: ExternalTask) {
  const { t } = useTranslation();
  // An empty provider also gets the general label, which is why this isn't "??".
  const name = provider || t('summary.externalTask');
  if (!isHttpUrl(uri)) return <span className="text-xs text-muted">{name}</span>;
  return (
    <a
      href={uri}
      target="_blank"
      rel="noreferrer"
      className="vl-reach text-xs font-medium text-accent hover:underline"
    >
      {name} ↗
    </a>
  );
}

function Tags({ task }: { task: SummaryTask }) {
  const { t } = useTranslation();
  const { status, assignee, due_at, external_task } = task;
  // The hook has to run before the early return below, so that the order of hooks stays the same
  // in each render. A completed or cancelled task is never overdue, however old its date is.
  const isOverdue = useIsPast(due_at) && !isSettled(task);
  // Pending and completed get no chip, because the tick button already tells them apart.
  const isUnusual = status === 'in_progress' || status === 'cancelled';
  // Without this, a task that has no tags would leave an empty container in the grid.
  if (!isUnusual && !assignee && !due_at && !external_task) return null;
  return (
    <div className="vl-summary-tags">
      {isUnusual && (
        <ToneChip tone={status === 'in_progress' ? 'blue' : 'muted'}>
          {t(`labels.taskStatus.${status}`)}
        </ToneChip>
      )}
      {assignee && <ParticipantChip name={assignee} />}
      {due_at && (
        <ToneChip tone={isOverdue ? 'danger' : 'muted'}>
          {t('summary.due', { date: formatSummaryDate(due_at) })}
        </ToneChip>
      )}
      {external_task && <ExternalLink {...external_task} />}
    </div>
  );
}

interface TickedTasks {
  tasks: readonly SummaryTask[];
  /** Ids of tasks whose change is being saved. */
  busyTaskIds: readonly string[];
}

/**
 * The tasks with their newest status. With props, a tick wouldn't appear while a text of the section is being edited,
 * because the content of the section then stays as it is.
 */
export const TickedTasksContext = createContext<TickedTasks>({ tasks: [], busyTaskIds: [] });

interface TaskItemProps {
  task: SummaryTask;
  index: number;
  /** Undefined if tasks can't be ticked. */
  onChange?: (status: SummaryTask['status']) => void;
}

/** Shows a task that the user can tick and edit. */
export function TaskItem({ task: shown, index, onChange }: TaskItemProps) {
  const { t } = useTranslation();
  const { tasks, busyTaskIds } = useContext(TickedTasksContext);
  const { title, content, id } = shown;
  // Falls back to the status in the props if the context doesn't hold the task, as with the empty
  // default value outside a provider.
  const { status } = tasks.find((each) => each.id === id) ?? shown;
  // Only the status is replaced. Texts, dates and the person still come from the props.
  const task = { ...shown, status };
  // A busy button stays enabled and ignores clicks, so a second change can't start before the
  // first is saved. It is disabled only if there is no callback.
  const isBusy = busyTaskIds.includes(id);
  // A click on a completed task asks for "pending", and a click on a task with another status asks
  // for "completed". A task that was in progress or cancelled therefore doesn't get its old status
  // back after two clicks.
  const isDone = status === 'completed';
  // Leads to the task within the section's data, so the index has to be the position in the full
  // list of tasks.
  const path = ['todoTemplate', 'tasks', index];
  // If both texts are "Call Ann", the title row is left out and the content appears once, in the
  // look of a title and with the limit of 512. With the title "Call Ann" and the content "Ask
  // about May", both rows appear, and the content may have 8192 characters and be optional. With
  // an empty title, the content alone appears in the look of a title, but keeps the larger limit.
  const hasOwnContent = title !== content;
  const titleLook = cn('font-semibold', isSettled(task) && 'text-muted line-through');
  return (
    <div className="flex items-start gap-2.5">
      <button
        type="button"
        className="vl-summary-task__toggle vl-reach"
        aria-label={t('common.labelled', {
          label: t('labels.taskStatus.completed'),
          value: title || content,
        })}
        aria-pressed={isDone}
        aria-busy={isBusy}
        disabled={!onChange}
        onClick={() => isBusy || onChange?.(isDone ? 'pending' : 'completed')}
      >
        <CompletionIcon completed={isDone} pending={isBusy} />
      </button>
      <div className="grid min-w-0 flex-1 gap-1.5 wrap-anywhere">
        {title && hasOwnContent && (
          <div className={titleLook}>
            <EditableSummaryField path={[...path, 'title']} text={title} limit={512} plain>
              <AnnotatedField of={task} field="title" />
            </EditableSummaryField>
          </div>
        )}
        {content && (
          <div className={hasOwnContent && title ? cn(isSettled(task) && 'text-faint') : titleLook}>
            <EditableSummaryField
              path={[...path, 'content']}
              text={content}
              limit={hasOwnContent ? 8192 : 512}
              optional={hasOwnContent}
              mirrorTitle={!hasOwnContent}
            >
              <InlineSummaryText text={content} annotation={task.speaker_text?.content} />
            </EditableSummaryField>
          </div>
        )}
        <Tags task={task} />
      </div>
    </div>
  );
}
