import { errorCode, ignoreNotFound, isNotFoundError } from '#transport/failures/errors.ts';
import { type BehaviorEditSession, beginEditSession } from '#transport/telemetry/editSession.ts';
import { recordEtagConflictLater } from '#transport/telemetry/laterAnalytics.ts';
import { todosApi } from '../todos/api.ts';
import type { TodoInput } from '../todos/calls.ts';
import type { Todo } from '../todos/todo.ts';
import { compareTodos } from '../todos/todoOrder.ts';
import {
  type ListViews,
  loadFirstPage,
  loadNextPage,
  mapViewIds,
  refreshList,
  viewAccess,
} from '#transport/calls/pagedList.ts';
import { isSameValue } from '#ui/saving/formChanges.ts';

export interface TodoFilter {
  /** Without one, todos of any status. */
  status?: Todo['status'];
  /** Without one, todos of any origin. */
  origin?: Todo['origin'];
}

export interface TodoState {
  todos: Partial<Record<string, Todo>>;
  /** By `todoViewKey`. */
  todoViews: ListViews;
  /** What is just being changed or deleted. */
  busyTodoIds: string[];
  creatingTodo: boolean;
}

export const firstTodoState = (): TodoState => ({
  todos: {},
  todoViews: {},
  busyTodoIds: [],
  creatingTodo: false,
});

/** The name of a list of todos. */
export const todoViewKey = ({ status, origin }: TodoFilter = {}): string =>
  `${status ?? 'all'}:${origin ?? 'all'}`;

/** The names of all lists that a todo belongs to. */
const viewKeysOf = ({ status, origin }: Todo) => [
  todoViewKey(),
  todoViewKey({ status }),
  todoViewKey({ origin }),
  todoViewKey({ status, origin }),
];

/** The state once the todo is new or has changed. */
export function withTodo(
  { todos, todoViews }: Pick<TodoState, 'todos' | 'todoViews'>,
  todo: Todo,
): Pick<TodoState, 'todos' | 'todoViews'> {
  const known = { ...todos, [todo.todo_id]: todo };
  const itsViews = viewKeysOf(todo);
  const views = mapViewIds(todoViews, (ids, key, { loaded, loading }) => {
    const others = ids.filter((id) => id !== todo.todo_id);
    const isListed = (loaded || loading) && itsViews.includes(key);
    const listed = isListed ? [...others, todo.todo_id] : others;
    return listed.sort((one, other) => compareTodos(known[one], known[other]));
  });
  return { todos: known, todoViews: views };
}

function withoutTodo({ todos, todoViews }: TodoState, todoId: string) {
  const { [todoId]: _gone, ...others } = todos;
  const views = mapViewIds(todoViews, (ids) => ids.filter((id) => id !== todoId));
  return { todos: others, todoViews: views };
}

type Change = Partial<TodoState> | ((state: TodoState) => Partial<TodoState>);

/** What can be done with the user's todos. Changes fail when the service refuses them; loads leave their failure in the view. */
export function createTodoActions(set: (change: Change) => void, get: () => TodoState) {
  /** What the user has changed or deleted, the latest last. */
  const changedIds: string[] = [];

  function pagesOf(filter: TodoFilter, limit?: number) {
    /** How many changes there were when the list was asked for. */
    let asked = changedIds.length;
    const isChanged = (id: string) => changedIds.includes(id, asked);
    return {
      isChanged,
      ...viewAccess(
        todoViewKey(filter),
        () => get().todoViews,
        (change) => set(({ todoViews }) => ({ todoViews: change(todoViews) })),
      ),
      read(token?: string) {
        if (!token) asked = changedIds.length;
        return todosApi.listTodos({ ...filter, limit, page_token: token });
      },
      keep(items: Todo[]) {
        // What the page says of these is older than what is known.
        const kept = items.filter(({ todo_id }) => !isChanged(todo_id));
        const loaded = Object.fromEntries(kept.map((todo) => [todo.todo_id, todo]));
        set(({ todos }) => ({ todos: { ...todos, ...loaded } }));
        return kept.map(({ todo_id }) => todo_id);
      },
    };
  }

  /** Every list that was asked for, by its name. */
  const lists = new Map<string, ReturnType<typeof pagesOf>>();

  /** Takes over what somebody else has made of the todo, so that the next try is made against it. */
  async function readAfterConflict(stale: Todo, session: BehaviorEditSession): Promise<void> {
    const todo = await todosApi.getTodo(stale.todo_id).catch(() => undefined);
    if (!todo) return;
    void recordEtagConflictLater(
      session,
      { type: 'todo', id: todo.todo_id },
      stale.etag,
      todo.etag,
    );
    set((state) => withTodo(state, todo));
  }

  /** Works on one todo, which nobody else can change here meanwhile. */
  async function changing<Result>(
    given: Todo,
    work: (current: Todo) => Promise<Result>,
  ): Promise<Result> {
    const { todo_id: id } = given;
    const current = get().todos[id] ?? given;
    const session = beginEditSession();
    set(({ busyTodoIds }) => ({ busyTodoIds: [...busyTodoIds, id] }));
    try {
      return await work(current);
    } catch (failure) {
      if (errorCode(failure) === 'USER_TODO_ETAG_MISMATCH')
        await readAfterConflict(current, session);
      // Another device has deleted it.
      if (isNotFoundError(failure)) set((state) => withoutTodo(state, id));
      throw failure;
    } finally {
      changedIds.push(id);
      set(({ busyTodoIds }) => ({ busyTodoIds: busyTodoIds.filter((busy) => busy !== id) }));
    }
  }

  const isBusy = ({ todo_id }: Todo) => get().busyTodoIds.includes(todo_id);

  return {
    loadTodos: (
      filter: TodoFilter = {},
      { limit, reset }: { limit?: number; reset?: boolean } = {},
    ): Promise<void> => {
      const list = pagesOf(filter, limit);
      lists.set(todoViewKey(filter), list);
      return loadFirstPage(list, reset);
    },

    /** Looks whether the assistant, or another device, has changed a list; without a filter, any that was asked for. */
    async refreshTodos(filter?: TodoFilter): Promise<void> {
      const wanted = [...lists].filter(([key]) => !filter || key === todoViewKey(filter));
      await Promise.all(wanted.map(([, list]) => refreshList(list)));
    },

    loadMoreTodos: (filter: TodoFilter = {}, limit?: number): Promise<void> =>
      loadNextPage(pagesOf(filter, limit)),

    async createTodo(input: TodoInput, form?: string): Promise<Todo> {
      if (get().creatingTodo) throw new Error('Todo creation is already in progress');
      set({ creatingTodo: true });
      try {
        const todo = await todosApi.createTodo(input, form);
        set((state) => withTodo(state, todo));
        return todo;
      } finally {
        set({ creatingTodo: false });
      }
    },

    /** Returns the todo as it is afterwards; one that is busy stays as it is. */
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
        // Another device has done the same.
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
