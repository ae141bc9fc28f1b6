import type { SummarizeDocument } from '#schema/agent/summary/v1/document_pb.ts';
import type { UserTodo } from '#schema/vorlane/profile/v1/todo_pb.ts';

/** The tasks of a summary, each with what a to-do says that was made from it. */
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

/** Whether the to-do was made from that task, whatever it is called now. */
export const isMadeFrom = ({ content }: UserTodo, source?: Partial<Source>): boolean =>
  source !== undefined &&
  content?.sourceTask?.documentId === source.documentId &&
  content?.sourceTask?.taskId === source.taskId;
