import { useState } from 'react';
import type { Todo } from '#features/personal/todos/todo.ts';
import { useTranslation } from '#texts/texts.ts';
import { useOfferedWords } from '#ui/saving/useOfferedWords.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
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
  const [words, setWords] = useState('');
  useOfferedWords('todo', open ? words : '');
  return (
    <FloatingSheet
      open={open}
      onClose={() => !saving.saving && onClose()}
      title={t(todo ? 'todos.editTitle' : 'todos.newTitle')}
      // A press beside the window must not cost what was typed.
      closeOnBackdrop={false}
    >
      <TodoForm key={todo?.todo_id} todo={todo} onWords={setWords} onClose={onClose} {...saving} />
    </FloatingSheet>
  );
}
