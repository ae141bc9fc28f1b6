import type { SummarizeDocument } from '#schema/agent/summary/v1/document_pb.ts';
import type { UserTodo } from '#schema/vorlane/profile/v1/todo_pb.ts';

/** Returns the tasks of a summary. To-dos that are made from a task refer to it by `source`. */
export const tasksIn = ({ documentId, templates }: SummarizeDocument) =>
  templates.flatMap(({ templateId, template }) =>
    template.case === 'todoTemplate'
      ? template.value.tasks.map((task) => ({
          ...task,
          source: { documentId, templateId, taskId: task.taskId },
        }))
      : [],
  );

type Source = Pick<
  NonNullable<NonNullable<UserTodo['content']>['sourceTask']>,
  'documentId' | 'taskId'
>;

/** Whether the to-do was made from this task, even if its title has changed. */
export const isMadeFrom = ({ content }: UserTodo, source?: Partial<Source>): boolean =>
  source !== undefined &&
  content?.sourceTask?.documentId === source.documentId &&
  content?.sourceTask?.taskId === source.taskId;
