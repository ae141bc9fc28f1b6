import { AnimatePresence, motion } from 'motion/react';
import { useRef } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { useReducedMotion } from '#ui/environment/reducedMotion.ts';
import { useFocusBesideRemoved } from '#ui/list/useFocusBesideRemoved.ts';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import type { Todo } from './todo.ts';
import { TodoRow } from './TodoRow.tsx';

interface TodoListProps {
  items: readonly Todo[];
  /** Ids of todos that are being changed or deleted. */
  busyIds: readonly string[];
  /** Ids of todos whose status can't be changed now. */
  disabledIds?: readonly string[];
  /** Whether to show only a round button for the status, instead of a menu. */
  compact?: boolean;
  onStatus: (todo: Todo, status: Todo['status']) => void;
  onEdit?: (todo: Todo) => void;
  /** Called after the user has confirmed the deletion. */
  onDelete?: (todo: Todo) => void;
}

const collapsed = { height: 0, opacity: 0 };
const there = { height: 'auto', opacity: 1 };

/** Lists todos. When a todo is removed, its row shrinks until the gap is closed. */
export function TodoList({
  items,
  busyIds,
  disabledIds = [],
  compact = false,
  onStatus,
  onEdit,
  onDelete,
}: TodoListProps) {
  const { t } = useTranslation();
  const [confirm, dialog] = useConfirm();
  const reducedMotion = useReducedMotion();
  const list = useRef<HTMLUListElement>(null);
  useFocusBesideRemoved(list);

  async function deleteConfirmed(todo: Todo): Promise<void> {
    const title = t('todos.deleteConfirm', { title: todo.title });
    if (await confirm({ title, confirmLabel: t('common.delete'), danger: true })) onDelete?.(todo);
  }

  return (
    <>
      <ul ref={list} className="-mx-3">
        <AnimatePresence initial={false}>
          {items.map((todo) => {
            const busy = busyIds.includes(todo.todo_id);
            const disabled = busy || disabledIds.includes(todo.todo_id);
            return (
              <motion.li
                key={todo.todo_id}
                className="overflow-hidden px-3 not-first:*:border-t *:border-line"
                initial={collapsed}
                animate={there}
                exit={collapsed}
                transition={{ duration: reducedMotion ? 0 : 0.2 }}
              >
                <TodoRow
                  {...{ todo, busy, disabled, compact }}
                  onStatus={(status) =>
                    !disabled && status !== todo.status && onStatus(todo, status)
                  }
                  onEdit={onEdit && (() => onEdit(todo))}
                  onDelete={onDelete && (() => void deleteConfirmed(todo))}
                />
              </motion.li>
            );
          })}
        </AnimatePresence>
      </ul>
      {dialog}
    </>
  );
}
