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

/** What the fields of a form get. */
interface FormFields<Fields, Field> {
  form: Fields;
  change: (changes: Partial<Fields>) => void;
  /** The field that cannot be kept as it is. */
  wrong?: Field;
  /** What to say at a field that was left empty. */
  required: (name: Field) => string | false;
}

interface OwnEditorProps<Item, Fields, Input, Field> {
  kind: 'routines' | 'skills';
  /** Open while there is one; without an item it makes a new one. */
  edited?: { item?: Item };
  /** All that there are, as they are known now. */
  items?: readonly Item[];
  idOf: (item: Item) => string;
  /** Asks for them anew. */
  readAgain: () => Promise<readonly Item[]>;
  /** What the form begins with. */
  begin: (item?: Item) => Fields;
  /** Returns what to keep, or the first field that cannot be kept. */
  read: (fields: Fields) => Input | Field;
  ownWays?: FieldMergers<Fields>;
  /** With the one of which it was a change, if somebody has deleted that. */
  create: (input: Input, deleted?: Item) => Promise<Item>;
  update: (item: Item, input: Input) => Promise<Item>;
  onKept: (item: Item) => void;
  /** Says why it could not be kept, and may mark the field that is to blame. */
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
  /** Absent once somebody has deleted it: then it is made anew. */
  const sameIn = (items: readonly Item[] = []) =>
    items.find((each) => item && editor.idOf(each) === editor.idOf(item));
  const versionOf = (each?: Item) => (each ? JSON.stringify(editor.begin(each)) : '');
  const known = sameIn(editor.items);
  const { form, change, follow } = useSharedForm(
    editor.begin(known ?? item),
    versionOf(known),
    editor.ownWays,
  );
  const [wrong, setWrong] = useState<Field>();

  /** What was sent last. If the answer got lost, the service has it: nobody else has written it, and it is not made twice. */
  const sent = useRef<string>(undefined);
  const wasSent = (each: Item) => JSON.stringify(editor.read(editor.begin(each))) === sent.current;

  async function keep(input: Input): Promise<Item> {
    // The service takes whatever it is sent, also on top of what somebody else has just saved.
    const items = item || sent.current ? await editor.readAgain() : [];
    const latest = sameIn(items);
    if (latest && versionOf(latest) !== versionOf(known) && !wasSent(latest))
      throw new ChangedElsewhere();
    const kept = latest ?? items.find(wasSent);
    sent.current = JSON.stringify(input);
    return kept ? editor.update(kept, input) : editor.create(input, item);
  }

  async function submit(): Promise<boolean> {
    const input = editor.read(form);
    if (typeof input === 'string') {
      setWrong(input);
      return false;
    }
    const isSaved = await save(
      async () => editor.onKept(await keep(input)),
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

/** The window in which the user gives the assistant something, or changes it. */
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
