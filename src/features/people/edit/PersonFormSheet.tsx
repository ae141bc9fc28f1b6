import { EditorSheet } from '#ui/saving/EditorSheet.tsx';
import { PersonForm, type PersonFormProps } from './PersonForm.tsx';

interface PersonFormSheetProps extends Omit<PersonFormProps, 'onCancel' | 'onDone'> {
  open: boolean;
  title: string;
  /** See `EditorSheet`. */
  hidesWhileSaving?: boolean;
  onClose: () => void;
}

/** Shows the form of a person in a dialog. The form is reset each time the dialog opens. */
export function PersonFormSheet({
  open,
  title,
  hidesWhileSaving,
  onClose,
  ...form
}: PersonFormSheetProps) {
  return (
    <EditorSheet
      open={open}
      title={title}
      hidesWhileSaving={hidesWhileSaving}
      saving={form.saving ?? false}
      onClose={onClose}
    >
      <PersonForm {...form} onCancel={onClose} onDone={onClose} />
    </EditorSheet>
  );
}
