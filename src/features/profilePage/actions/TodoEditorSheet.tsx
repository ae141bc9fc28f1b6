import type { Todo } from '#features/personal/todos/todo.ts';
import { useTranslation } from '#texts/texts.ts';
import { useSaving } from '#ui/toast/useSaving.ts';
import { EditorSheet } from '#ui/saving/EditorSheet.tsx';
import { TodoForm } from './TodoForm.tsx';

interface TodoEditorSheetProps {
  /** Absent for a new one. */
  todo?: Todo;
  open: boolean;
  onClose: () => void;
}

export function TodoEditorSheet({ todo, open, onClose }: TodoEditorSheetProps) {
  const { t } = useTranslation();
  const saving = useSaving();
  const title = t(todo ? 'todos.editTitle' : 'todos.newTitle');
  return (
    <EditorSheet kind="todo" title={title} open={open} saving={saving.saving} onClose={onClose}>
      <TodoForm key={todo?.todo_id} todo={todo} onClose={onClose} {...saving} />
    </EditorSheet>
  );
}
