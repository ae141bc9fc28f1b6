import type { SpeakerNameMap } from '#models/speakers/speakerNames.ts';
import { TaskStatus, type TodoTask } from '#schema/agent/summary/v1/section_tasks_pb.ts';
import { enumWord } from '#schema/readers/enumWords.ts';
import { timestampToIso } from '#transport/calls/replyChecks.ts';
import { ifAny, annotatedRecord, textReader } from './annotatedTexts.ts';
import type { SummaryTask } from './records.ts';
import type { SectionReaders } from './sectionReader.ts';

/**
 * `fallbackId` is used only if the task has no id of its own. A status that has no word becomes
 * 'pending', and an external task without a URI is dropped.
 */
export function mapSummaryTask(
  task: TodoTask,
  fallbackId: string,
  names: SpeakerNameMap,
): SummaryTask {
  const { textOf, nameOf, evidence } = textReader(names);
  const { externalTask } = task;
  // Read before the record is built, because it also serves as the content of a task without one.
  const title = textOf(task, 'title');
  return {
    ...annotatedRecord({
      title,
      content: task.content ? textOf(task, 'content') : title,
      assignee: ifAny(nameOf(task.assigneeSpeaker, task.assigneeDisplayName)),
    }),
    id: task.taskId || fallbackId,
    status: enumWord(TaskStatus, task.status) ?? 'pending',
    due_at: timestampToIso(task.dueAt),
    external_task: externalTask?.uri
      ? { provider: externalTask.provider, uri: externalTask.uri }
      : undefined,
    sources: task.sources.map(evidence),
    needs_review: task.needsReview,
  };
}

export const taskSections: SectionReaders<'todoTemplate'> = {
  // `idOf` already prefers the task's own id. Otherwise the place decides: the second task of
  // template "a" gets "a-task-1", so such an id changes if the tasks are reordered.
  todoTemplate: ({ tasks }, { idOf, names }) => ({
    kind: 'todo',
    tasks: tasks.map((task, index) =>
      mapSummaryTask(task, idOf(task.taskId, 'task', index), names),
    ),
  }),
};
