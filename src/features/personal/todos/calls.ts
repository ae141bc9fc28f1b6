import { type PageWanted, pageQuery } from '#features/personal/pageQuery.ts';
import { enumValue } from '#schema/readers/enumWords.ts';
import {
  CreateUserTodoRequestSchema,
  ListUserTodosRequestSchema,
  ListUserTodosResponseSchema,
  UpdateUserTodoRequestSchema,
  UserTodoOrigin,
  UserTodoSchema,
  UserTodoStatus,
} from '#schema/vorlane/profile/v1/todo_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import { toCursorPage } from '#transport/calls/pages.ts';
import { dateTextToTimestamp } from '#transport/calls/requestValues.ts';
import { withIdempotencyKey } from '#transport/calls/withIdempotencyKey.ts';
import { mapTodo, type Todo } from './todo.ts';

interface TodoFilter extends PageWanted {
  status?: Todo['status'];
  origin?: Todo['origin'];
}

export interface TodoInput {
  title: string;
  content?: string;
  due_at?: string;
  status?: Todo['status'];
}

const todoBody = ({ title, content, due_at, status = 'pending' }: TodoInput) => ({
  content: { title, content, dueAt: dateTextToTimestamp(due_at) },
  status: enumValue(UserTodoStatus, status),
});

const asTodo = { reply: UserTodoSchema, read: mapTodo };

/**
 * What remains after `status` and `origin` goes to `pageQuery`. Its entries are spread last, so
 * they would win over a filter of the same name.
 */
export const listTodos = ({ status, origin, ...page }: TodoFilter = {}) =>
  apiCall('GET', '/todos', {
    query: {
      ...messageBody(ListUserTodosRequestSchema, {
        status: enumValue(UserTodoStatus, status),
        origin: enumValue(UserTodoOrigin, origin),
      }),
      ...pageQuery(page),
    },
    reply: ListUserTodosResponseSchema,
    read: ({ todos, pageInfo }) => toCursorPage(todos.map(mapTodo), pageInfo),
  });

export const getTodo = (todoId: string) => apiCall('GET', path`/todos/${todoId}`, asTodo);

/**
 * `withIdempotencyKey` supplies the key, so callers pass only the input.
 */
export const createTodo = withIdempotencyKey(({ key }, input: TodoInput) =>
  apiCall('POST', '/todos', {
    ...asTodo,
    body: messageBody(CreateUserTodoRequestSchema, { ...todoBody(input), idempotency: { key } }),
  }),
);

export const updateTodo = (todoId: string, input: TodoInput, expectedEtag: string) =>
  apiCall('PUT', path`/todos/${todoId}`, {
    ...asTodo,
    body: messageBody(UpdateUserTodoRequestSchema, { todoId, ...todoBody(input), expectedEtag }),
  });

/**
 * There is no message schema here to translate names, so the query parameter is written in snake
 * case by hand.
 */
export const deleteTodo = (todoId: string, expectedEtag: string) =>
  apiCall('DELETE', path`/todos/${todoId}`, { query: { expected_etag: expectedEtag } });
