import { createChangeLog } from '#transport/calls/changeLog.ts';
import {
  type ListViews,
  loadFirstPage,
  loadNextPage,
  mapViewIds,
  refreshList,
  viewAccess,
} from '#transport/calls/pagedList.ts';
import { ignoreNotFound } from '#transport/failures/errors.ts';
import { refetchAfterConflict } from '#transport/failures/refetchAfterConflict.ts';
import { recordEtagConflict } from '#transport/telemetry/behaviorAnalytics.ts';
import { type BehaviorEditSession, beginEditSession } from '#transport/telemetry/editSession.ts';
import { isSameValue } from '#ui/saving/formChanges.ts';
import { todosApi } from '../todos/api.ts';
import type { TodoInput } from '../todos/calls.ts';
import type { Todo } from '../todos/todo.ts';
import { compareTodos } from '../todos/todoOrder.ts';

export interface TodoFilter {
  /** Undefined for todos of any status. */
  status?: Todo['status'];
  /** Undefined for todos of any origin. */
  origin?: Todo['origin'];
}

export interface TodoState {
  todos: Partial<Record<string, Todo>>;
  /** The lists of todos, by `todoViewKey`. */
  todoViews: ListViews;
  /** Ids of todos that are being changed or deleted. */
  busyTodoIds: string[];
}

export const firstTodoState = (): TodoState => ({
  todos: {},
  todoViews: {},
  busyTodoIds: [],
});

export const todoViewKey = ({ status, origin }: TodoFilter = {}): string =>
  `${status ?? 'all'}:${origin ?? 'all'}`;

/** Returns the keys of all lists that a todo belongs to. */
const viewKeysOf = ({ status, origin }: Todo) => [
  todoViewKey(),
  todoViewKey({ status }),
  todoViewKey({ origin }),
  todoViewKey({ status, origin }),
];

/** Adds or updates a todo in the state, and in all lists that it belongs to. */
export function withTodo(
  { todos, todoViews }: Pick<TodoState, 'todos' | 'todoViews'>,
  todo: Todo,
): Pick<TodoState, 'todos' | 'todoViews'> {
  const todosNow = { ...todos, [todo.todo_id]: todo };
  const itsViews = viewKeysOf(todo);
  const views = mapViewIds(todoViews, (ids, key, { loaded, loading }) => {
    const others = ids.filter((id) => id !== todo.todo_id);
    const isListed = (loaded || loading) && itsViews.includes(key);
    const listed = isListed ? [...others, todo.todo_id] : others;
    return listed.sort((one, other) => compareTodos(todosNow[one], todosNow[other]));
  });
  return { todos: todosNow, todoViews: views };
}

function withoutTodo({ todos, todoViews }: TodoState, todoId: string) {
  const { [todoId]: _gone, ...others } = todos;
  const views = mapViewIds(todoViews, (ids) => ids.filter((id) => id !== todoId));
  return { todos: others, todoViews: views };
}

type Change = Partial<TodoState> | ((state: TodoState) => Partial<TodoState>);

/**
 * Creates the functions of the store for todos. Changes throw if the request fails. Loading stores the error in the
 * list's view instead.
 */
export function createTodoActions(set: (change: Change) => void, get: () => TodoState) {
  /** Prevents that the response to an earlier request for a list reverts a change. */
  const changeLog = createChangeLog();

  const listOf = (filter: TodoFilter, limit?: number) => ({
    ...viewAccess(
      todoViewKey(filter),
      () => get().todoViews,
      (change) => set(({ todoViews }) => ({ todoViews: change(todoViews) })),
    ),
    readPage: (token?: string) => todosApi.listTodos({ ...filter, limit, page_token: token }),
    idOf: ({ todo_id }: Todo) => todo_id,
    storeItems(items: Todo[]): void {
      const loadedTodos = Object.fromEntries(items.map((todo) => [todo.todo_id, todo]));
      set(({ todos }) => ({ todos: { ...todos, ...loadedTodos } }));
    },
    watchChanges: changeLog.watch,
  });

  /** All lists that have been loaded, by `todoViewKey`. */
  const lists = new Map<string, ReturnType<typeof listOf>>();

  /** If a change has failed because another device has changed or deleted the todo, loads the todo again. */
  const catchUp = (failure: unknown, { todo_id: id, etag }: Todo, session: BehaviorEditSession) =>
    refetchAfterConflict(failure, {
      read: () => todosApi.getTodo(id),
      put(todo) {
        set((state) => withTodo(state, todo));
        if (todo.etag !== etag) recordEtagConflict(session, { type: 'todo', id }, etag, todo.etag);
      },
      drop: () => set((state) => withoutTodo(state, id)),
    });

  /** Runs a change of a todo. Until the change has ended, the todo is marked as busy, which prevents other changes. */
  async function changing<Result>(
    shownTodo: Todo,
    work: (current: Todo) => Promise<Result>,
  ): Promise<Result> {
    const { todo_id: id } = shownTodo;
    const current = get().todos[id] ?? shownTodo;
    const session = beginEditSession();
    set(({ busyTodoIds }) => ({ busyTodoIds: [...busyTodoIds, id] }));
    try {
      return await work(current);
    } catch (failure) {
      await catchUp(failure, current, session);
      throw failure;
    } finally {
      changeLog.add(id);
      set(({ busyTodoIds }) => ({ busyTodoIds: busyTodoIds.filter((busy) => busy !== id) }));
    }
  }

  const isBusy = ({ todo_id }: Todo) => get().busyTodoIds.includes(todo_id);

  return {
    loadTodos: (
      filter: TodoFilter = {},
      { limit, reset }: { limit?: number; reset?: boolean } = {},
    ): Promise<void> => {
      const list = listOf(filter, limit);
      lists.set(todoViewKey(filter), list);
      return loadFirstPage(list, reset);
    },

    /**
     * Reloads a list, because the assistant or another device may have changed it. Without a filter, reloads all lists
     * that have been loaded.
     */
    async refreshTodos(filter?: TodoFilter): Promise<void> {
      const listsToRefresh = [...lists].filter(([key]) => !filter || key === todoViewKey(filter));
      await Promise.all(listsToRefresh.map(([, list]) => refreshList(list)));
    },

    loadMoreTodos: (filter: TodoFilter = {}, limit?: number): Promise<void> =>
      loadNextPage(listOf(filter, limit)),

    async createTodo(input: TodoInput, formId?: string): Promise<Todo> {
      const todo = await todosApi.createTodo(input, formId);
      set((state) => withTodo(state, todo));
      return todo;
    },

    /** Returns the changed todo. A todo that is busy is returned unchanged. */
    async updateTodo(todo: Todo, changes: Partial<TodoInput>): Promise<Todo> {
      if (isBusy(todo)) return todo;
      const changed = changing(todo, async (current) => {
        const { todo_id, etag } = current;
        const saved = await todosApi.updateTodo(todo_id, { ...current, ...changes }, etag);
        set((state) => withTodo(state, saved));
        return saved;
      });
      return changed.catch((failure: unknown) => {
        const latest = get().todos[todo.todo_id];
        // If another device has already made the same change, the todo is as the user wants it.
        if (latest && isSameValue({ ...latest, ...changes }, latest)) return latest;
        throw failure;
      });
    },

    async deleteTodo(todo: Todo): Promise<void> {
      if (isBusy(todo)) return;
      await changing(todo, async ({ todo_id, etag }) => {
        await todosApi.deleteTodo(todo_id, etag).catch(ignoreNotFound);
        set((state) => withoutTodo(state, todo_id));
      });
    },
  };
}
