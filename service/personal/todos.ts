import type { MessageInitShape } from '@bufbuild/protobuf';
import { timestampMs, timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  CreateUserTodoRequestSchema,
  DeleteUserTodoRequestSchema,
  ListUserTodosRequestSchema,
  ListUserTodosResponseSchema,
  UpdateUserTodoRequestSchema,
  UserTodoOrigin,
  UserTodoSchema,
  UserTodoStatus,
  type UserTodo,
} from '#schema/vorlane/profile/v1/todo_pb.ts';
import type { Controller } from '../controller.ts';
import { Collection } from '../core/collection.ts';
import { asNew, getUnchanged, withChanges } from '../core/etags.ts';
import { read, reply, required } from '../core/messages.ts';
import { cursorPage } from '../core/pagination.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { State } from '../core/state.ts';

/**
 * Sorts open to-dos before completed ones. Among open to-dos the earliest due date comes first, among completed ones
 * the latest completion.
 */
function mostUrgentFirst(one: UserTodo, other: UserTodo) {
  const isDone = ({ status }: UserTodo) => Number(status === UserTodoStatus.COMPLETED);
  const dueAt = ({ content }: UserTodo) => (content?.dueAt ? timestampMs(content.dueAt) : Infinity);
  const doneAt = ({ completedAt }: UserTodo) => (completedAt ? timestampMs(completedAt) : 0);
  if (isDone(one) !== isDone(other)) return isDone(one) - isDone(other);
  if (isDone(one)) return doneAt(other) - doneAt(one);
  return dueAt(one) === dueAt(other) ? 0 : dueAt(one) - dueAt(other);
}

const staleCode = 'USER_TODO_ETAG_MISMATCH';

export const todosOf = (state: State) => new Collection(state, 'user_todo', UserTodoSchema);

export const isOpen = ({ status }: Pick<UserTodo, 'status'>) =>
  status !== UserTodoStatus.COMPLETED && status !== UserTodoStatus.CANCELLED;

/** Stores a new to-do. Unless `fields` says otherwise, it counts as created by the user. */
export function addTodo(
  state: State,
  uid: number,
  fields: MessageInitShape<typeof UserTodoSchema>,
) {
  const todo = create(UserTodoSchema, {
    ...asNew(),
    status: UserTodoStatus.PENDING,
    origin: UserTodoOrigin.USER_CREATED,
    ...fields,
    // Clients sort to-dos without a due date by their ids, so the newest has the smallest id.
    todoId: `0-${Number.MAX_SAFE_INTEGER - state.nextId('todo')}`,
  });
  return todosOf(state).put(uid, todo.todoId, todo);
}

export const todos: Controller = ({ state }) => {
  const collection = todosOf(state);

  function list(call: ApiRequest) {
    const { status, origin, page: pageRequest } = read(ListUserTodosRequestSchema, call);
    const found = collection
      .of(call.uid)
      .filter((todo) => (!status || todo.status === status) && (!origin || todo.origin === origin))
      // Sorting keeps this order for to-dos without a due date, so the newest of them are on the first page.
      .reverse()
      .sort(mostUrgentFirst);
    const { page, pageInfo } = cursorPage(found, pageRequest, 20);
    return reply(ListUserTodosResponseSchema, { todos: page, pageInfo });
  }

  function add(call: ApiRequest) {
    const { content, status } = read(CreateUserTodoRequestSchema, call);
    const fields = { content: required(content, 'content'), status };
    return reply(UserTodoSchema, addTodo(state, call.uid, fields));
  }

  function change(call: ApiRequest) {
    const { content, status, expectedEtag } = read(UpdateUserTodoRequestSchema, call);
    const current = getUnchanged(collection, call, expectedEtag, staleCode);
    const completedAt = current.completedAt ?? timestampNow();
    const written = required(content, 'content');
    const sourceTask = written.sourceTask ?? current.content?.sourceTask;
    const todo = withChanges(current, {
      // The client may not send the task from which the to-do was made, so keep the stored reference.
      content: { ...written, sourceTask },
      status,
      completedAt: status === UserTodoStatus.COMPLETED ? completedAt : undefined,
    });
    return reply(UserTodoSchema, collection.put(call.uid, todo.todoId, todo));
  }

  function remove(call: ApiRequest) {
    const { expectedEtag } = read(DeleteUserTodoRequestSchema, call);
    const { todoId } = getUnchanged(collection, call, expectedEtag, staleCode);
    collection.delete(call.uid, todoId);
    return { body: {} };
  }

  return {
    calls: [
      ['GET', '/todos', 'user', list],
      ['POST', '/todos', 'user', add],
      [
        'GET',
        '/todos/{id}',
        'user',
        ({ uid, params }) => reply(UserTodoSchema, collection.get(uid, params.id!)),
      ],
      ['PUT', '/todos/{id}', 'user', change],
      ['DELETE', '/todos/{id}', 'user', remove],
    ],
  };
};
