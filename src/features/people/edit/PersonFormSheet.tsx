import { EditorSheet } from '#ui/saving/EditorSheet.tsx';
import { PersonForm, type PersonFormProps } from './PersonForm.tsx';

interface PersonFormSheetProps extends Omit<PersonFormProps, 'onCancel' | 'onDone'> {
  open: boolean;
  title: string;
  onClose: () => void;
}

/** Shows the form of a person in a dialog. The form is reset each time the dialog opens. */
export function PersonFormSheet({ open, title, onClose, ...form }: PersonFormSheetProps) {
  return (
    <EditorSheet open={open} title={title} saving={form.saving ?? false} onClose={onClose}>
      <PersonForm {...form} onCancel={onClose} onDone={onClose} />
    </EditorSheet>
  );
}
