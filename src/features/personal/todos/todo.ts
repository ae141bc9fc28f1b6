import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import {
  type UserTodo,
  UserTodoOrigin,
  type UserTodoSourceTask,
  UserTodoStatus,
} from '#schema/vorlane/profile/v1/todo_pb.ts';
import { requirePart, timestampToIso } from '#transport/calls/replyChecks.ts';

/** The task in a summary from which a todo was created. */
export interface SourceTask {
  document_id: string;
  template_id: string;
  task_id: string;
}

/** A task on the user's list. */
export interface Todo {
  todo_id: string;
  title: string;
  content?: string;
  /** The service has more states. All except completed are treated as pending. */
  status: 'pending' | 'completed';
  due_at?: string;
  origin: WordOf<typeof UserTodoOrigin>;
  source_task?: SourceTask;
  /** The id as decimal text, because it may be too large for a JavaScript number. */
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
