import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import {
  type UserTodo,
  UserTodoOrigin,
  type UserTodoSourceTask,
  UserTodoStatus,
} from '#schema/vorlane/profile/v1/todo_pb.ts';
import { requirePart, timestampToIso } from '#transport/calls/replyChecks.ts';

/** The task of a summary that a todo was made from. */
export interface SourceTask {
  document_id: string;
  template_id: string;
  task_id: string;
}

/** Something that the user wants to get done. */
export interface Todo {
  todo_id: string;
  title: string;
  content?: string;
  /** The service knows more states; all but completed are pending here. */
  status: 'pending' | 'completed';
  due_at?: string;
  origin: WordOf<typeof UserTodoOrigin>;
  source_task?: SourceTask;
  /** Decimal text. */
  source_moment_id?: string;
  completed_at?: string;
  created_at?: string;
  updated_at?: string;
  etag: string;
}

export const mapSourceTask = (task?: UserTodoSourceTask): SourceTask | undefined =>
  task && { document_id: task.documentId, template_id: task.templateId, task_id: task.taskId };

export const mapTodo = (todo: UserTodo): Todo => ({
  todo_id: requirePart(todo.todoId, 'todo_id'),
  title: todo.content?.title ?? '',
  content: todo.content?.content || undefined,
  status: todo.status === UserTodoStatus.COMPLETED ? 'completed' : 'pending',
  due_at: timestampToIso(todo.content?.dueAt),
  origin: enumWord(UserTodoOrigin, todo.origin) ?? 'user_created',
  source_task: mapSourceTask(todo.content?.sourceTask),
  source_moment_id: todo.sourceMomentId ? String(todo.sourceMomentId) : undefined,
  completed_at: timestampToIso(todo.completedAt),
  created_at: timestampToIso(todo.createdAt),
  updated_at: timestampToIso(todo.updatedAt),
  etag: todo.etag,
});
