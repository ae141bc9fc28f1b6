import { type ReactNode, useRef, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Form } from '#ui/form/Form.tsx';
import { EditorSheet } from '#ui/saving/EditorSheet.tsx';
import type { FieldMergers } from '#ui/saving/mergeForms.ts';
import { useSharedForm } from '#ui/saving/useSharedForm.ts';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { ChangedElsewhere } from './changedElsewhere.ts';

/** The properties that the fields of the form receive. */
interface FormFields<Fields, Field> {
  form: Fields;
  change: (changes: Partial<Fields>) => void;
  /** The invalid field, if there is one. */
  wrong?: Field;
  /** Returns the error message for a field that was left empty, or false if the field is valid. */
  required: (name: Field) => string | false;
}

interface OwnEditorProps<Item, Fields, Input, Field> {
  kind: 'routines' | 'skills';
  /** Undefined while the window is closed. Without `item`, the window creates a new item. */
  edited?: { item?: Item };
  /** All items in the store. They show whether somebody else has changed or deleted the edited item. */
  items?: readonly Item[];
  idOf: (item: Item) => string;
  reloadItems: () => Promise<readonly Item[]>;
  initialFields: (item?: Item) => Fields;
  /** Returns the input to save, or the name of the first invalid field. */
  read: (fields: Fields) => Input | Field;
  mergers?: FieldMergers<Fields>;
  /** Creates an item. `deleted` is the edited item if somebody else has deleted it. */
  create: (input: Input, deleted?: Item) => Promise<Item>;
  update: (item: Item, input: Input) => Promise<Item>;
  onSaved: (item: Item) => void;
  /** Returns the message for a failed save. `mark` highlights the field that caused the failure. */
  failureText: (failure: unknown, mark: (field: Field) => void) => string;
  onClose: () => void;
  children: (fields: FormFields<Fields, Field>) => ReactNode;
}

type SheetFormProps<Item, Fields, Input, Field> = Omit<
  OwnEditorProps<Item, Fields, Input, Field>,
  'edited'
> &
  ReturnType<typeof useSaving> & { item?: Item };

function SheetForm<Item, Fields extends object, Input extends object, Field extends string>({
  kind,
  item,
  saving,
  save,
  onClose,
  children,
  ...editor
}: SheetFormProps<Item, Fields, Input, Field>) {
  const { t } = useTranslation();
  const show = useToast();
  /** Returns the edited item from a list, or undefined if somebody else has deleted it. */
  const sameIn = (items: readonly Item[] = []) =>
    items.find((each) => item && editor.idOf(each) === editor.idOf(item));
  const versionOf = (each?: Item) => (each ? JSON.stringify(editor.initialFields(each)) : '');
  const known = sameIn(editor.items);
  const { form, change, follow } = useSharedForm(
    editor.initialFields(known ?? item),
    versionOf(known),
    editor.mergers,
  );
  const [wrong, setWrong] = useState<Field>();

  /**
   * The input of the last attempt to save. The service may have saved it although the response was lost, so an item
   * with the same content is no conflict.
   */
  const sent = useRef<string>(undefined);
  const wasSent = (each: Item) =>
    JSON.stringify(editor.read(editor.initialFields(each))) === sent.current;

  async function saveItem(input: Input): Promise<Item> {
    // Compare the newest version first, because the service would overwrite changes by somebody else.
    const items = item || sent.current ? await editor.reloadItems() : [];
    const latest = sameIn(items);
    if (latest && versionOf(latest) !== versionOf(known) && !wasSent(latest))
      throw new ChangedElsewhere();
    const existing = latest ?? items.find(wasSent);
    sent.current = JSON.stringify(input);
    return existing ? editor.update(existing, input) : editor.create(input, item);
  }

  async function submit(): Promise<boolean> {
    const input = editor.read(form);
    if (typeof input === 'string') {
      setWrong(input);
      return false;
    }
    const isSaved = await save(
      async () => editor.onSaved(await saveItem(input)),
      (failure) =>
        failure instanceof ChangedElsewhere
          ? t('profile.resourceConflict')
          : editor.failureText(failure, setWrong),
    );
    if (!isSaved) return false;
    show(t(`assistant.settings.${kind}.saved`), 'success');
    onClose();
    return true;
  }

  return (
    <Form className="grid gap-4" onSubmit={() => follow(submit())}>
      {children({
        form,
        wrong,
        change(changes) {
          change(changes);
          setWrong(undefined);
        },
        required: (name) => wrong === name && t('assistant.settings.required'),
      })}
      <SheetActions
        busy={saving}
        cancelLabel={t(`assistant.settings.${kind}.form.cancel`)}
        onCancel={onClose}
      >
        {t(`assistant.settings.${kind}.form.${item ? 'save' : 'create'}`)}
      </SheetActions>
    </Form>
  );
}

/** Shows the window in which the user creates or edits a routine or a skill. */
export function OwnEditor<Item, Fields extends object, Input extends object, Field extends string>({
  edited,
  ...form
}: OwnEditorProps<Item, Fields, Input, Field>) {
  const { t } = useTranslation();
  const saving = useSaving();
  const title = edited?.item ? 'editTitle' : 'createTitle';
  return (
    <EditorSheet
      kind={form.kind}
      open={edited !== undefined}
      saving={saving.saving}
      onClose={form.onClose}
      title={t(`assistant.settings.${form.kind}.form.${title}`)}
      width="min(36rem, 100%)"
    >
      {edited && <SheetForm item={edited.item} {...saving} {...form} />}
    </EditorSheet>
  );
}
