import { useState } from 'react';
import { randomUuid } from '#base/random.ts';
import { usePersonalizationStore } from '#features/personal/store/personalizationStore.ts';
import type { Todo } from '#features/personal/todos/todo.ts';
import { changeFailure } from '#features/profile/changeFailure.ts';
import { useTranslation } from '#i18n/texts.ts';
import { DeadlinePicker } from '#ui/calendar/DeadlinePicker.tsx';
import { Form } from '#ui/form/Form.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { EditorSheet } from '#ui/saving/EditorSheet.tsx';
import { useSharedForm } from '#ui/saving/useSharedForm.ts';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';

interface TodoFormProps extends ReturnType<typeof useSaving> {
  /** Undefined for a new todo. */
  todo?: Todo;
  onClose: () => void;
}

const draftOf = (todo?: Todo) => ({
  title: todo?.title ?? '',
  content: todo?.content ?? '',
  due_at: todo?.due_at,
});

function TodoForm({ todo, saving, save, onClose }: TodoFormProps) {
  const { t } = useTranslation();
  const { todos, busyTodoIds, createTodo, updateTodo } = usePersonalizationStore();
  /** Undefined if another device has deleted the todo. Saving then creates it again. */
  const known = todos[todo?.todo_id ?? ''];
  const { form, change, submit } = useSharedForm(draftOf(known ?? todo), known?.etag, [
    'title',
    'content',
  ]);
  const { title, content, due_at } = form;
  // Created once per mounted form. A retry after a failed save passes the same id to `createTodo`
  // as the first attempt.
  const [formId] = useState(randomUuid);
  const busy = saving || (known !== undefined && busyTodoIds.includes(known.todo_id));

  async function saveForm() {
    // A title of " Buy milk " is saved as "Buy milk", and one of spaces only becomes empty and
    // stops the save below. Blank content is sent as undefined.
    const input = { title: title.trim(), content: content.trim() || undefined, due_at };
    // `updateTodo` ignores a todo that is already being changed, so the new text would be lost without an error.
    if (!input.title || busy) return false;
    const isSaved = await save(
      () => (known ? updateTodo(known, input) : createTodo(input, formId)),
      (failure) => changeFailure(failure, t('common.saveFailed')),
    );
    // Closes only after a successful save, so after a failure the user still has the text and can
    // try again.
    if (isSaved) onClose();
    return isSaved;
  }

  return (
    <Form className="grid gap-4" onSubmit={() => submit(saveForm)}>
      <p className="text-muted">{t('profile.todoDefinition')}</p>
      <TextField
        required
        data-autofocus
        label={t('todos.titleLabel')}
        placeholder={t('todos.titlePlaceholder')}
        maxLength={512}
        value={title}
        onChange={(event) => change({ title: event.target.value })}
      />
      <TextArea
        label={t('todos.contentLabel')}
        placeholder={t('todos.contentPlaceholder')}
        rows={3}
        value={content}
        onChange={(event) => change({ content: event.target.value })}
      />
      <DeadlinePicker value={due_at} onChange={(deadline) => change({ due_at: deadline })} />
      <SheetActions busy={busy} disabled={!title.trim()} onCancel={onClose} />
    </Form>
  );
}

interface TodoEditorSheetProps {
  /** Undefined for a new todo. */
  todo?: Todo;
  open: boolean;
  onClose: () => void;
}

export function TodoEditorSheet({ todo, open, onClose }: TodoEditorSheetProps) {
  const { t } = useTranslation();
  const saving = useSaving();
  const title = t(todo ? 'todos.editTitle' : 'todos.newTitle');
  return (
    <EditorSheet
      hidesWhileSaving
      title={title}
      open={open}
      saving={saving.saving}
      onClose={onClose}
    >
      <TodoForm todo={todo} onClose={onClose} {...saving} />
    </EditorSheet>
  );
}
