/*
 * Shows one remembered text as a list row, and replaces the row's content with a small form while
 * the parent sets `editing`. The row owns the guard against parallel actions, while the form owns
 * the edited copy of the text. Saving goes from the form through `onSave` to `changes.edit`, and
 * its result comes back to decide whether the form closes.
 */
import { formatDateTime } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { DeleteIconButton } from '#ui/form/DeleteIconButton.tsx';
import { EditIconButton } from '#ui/form/EditIconButton.tsx';
import { Form } from '#ui/form/Form.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { StillWhileSaving } from '#ui/saving/StillWhileSaving.tsx';
import { useSharedForm } from '#ui/saving/useSharedForm.ts';
import { useUnsavedText } from '#ui/saving/useUnsavedText.ts';
import type { Memory, MemoryEntry } from '../records.ts';
import { type MemoryChanges, memoryLimits } from './useAssistantMemory.ts';

interface MemoryEntryRowProps extends Pick<Memory, 'version'> {
  entry: MemoryEntry;
  changes: MemoryChanges;
  /**
   * Decided by the parent, which remembers a single edited id for the whole list.
   */
  editing: boolean;
  onEdit: () => void;
  onClose: () => void;
}

export function MemoryEntryRow({
  entry,
  version,
  changes,
  editing,
  onEdit,
  onClose,
}: MemoryEntryRowProps) {
  const { t } = useTranslation();
  const { entry_id: id, text, from_conversation, updated_at } = entry;
  // One guard covers editing and deleting this entry. It has to stay above the branch below,
  // because React needs the same hooks in each render. If `run` yields no result, `onSave` reports
  // false and the form stays open.
  const [busy, run] = useOneAtATime();
  if (editing)
    return (
      <li className="p-3 outline-none">
        <StillWhileSaving saving={busy}>
          <MemoryEntryForm
            text={text}
            version={version}
            busy={busy}
            onSave={async (edited) => (await run(() => changes.edit(id, edited))) ?? false}
            onClose={onClose}
          />
        </StillWhileSaving>
      </li>
    );
  const origin = from_conversation ? 'fromConversation' : 'manual';
  // Empty parts are filtered out when this is joined, so that no separator is left dangling after
  // the origin.
  const meta = [t(`assistant.settings.memory.${origin}`), formatDateTime(updated_at)];
  return (
    <li className="flex items-center gap-1 py-2.5 pr-2 pl-4">
      <div className="min-w-0 flex-1">
        <p className="whitespace-pre-wrap wrap-anywhere">{text}</p>
        <p className="text-xs text-muted">{meta.filter(Boolean).join(' · ')}</p>
      </div>
      <EditIconButton
        label={t('assistant.settings.memory.edit')}
        disabled={busy}
        onClick={onEdit}
      />
      <DeleteIconButton
        label={t('assistant.settings.memory.delete')}
        disabled={busy}
        onClick={() => void run(() => changes.remove(id))}
      />
    </li>
  );
}

interface MemoryEntryFormProps extends Pick<Memory, 'version'> {
  /** The stored text, which another device may change while the form is open. */
  text: string;
  busy: boolean;
  /** Saves the text. Resolves to whether this succeeded. */
  onSave: (text: string) => Promise<boolean>;
  onClose: () => void;
}

/**
 * Mounted only while the row is being edited, so each opening starts from the stored text.
 */
function MemoryEntryForm({ text: before, version, busy, onSave, onClose }: MemoryEntryFormProps) {
  const { t } = useTranslation();
  const { form, change, isChanged, submit } = useSharedForm({ text: before }, version, ['text']);
  const { text } = form;
  // An unchanged text is passed as an empty string, so merely opening and leaving an entry doesn't
  // count as unsaved work.
  const unsavedText = useUnsavedText(isChanged ? text.trim() : '', {
    // The user may open another entry without saving this one. After a failure, don't retry, but offer the text.
    saveAfterLeaving: async () => ((await submit(save)) ? 'saved' : 'conflict'),
  });
  // The unsaved text is dropped before the form closes. Otherwise, closing could look like leaving
  // with a text that still has to be saved.
  function cancel(): void {
    unsavedText.cancel();
    onClose();
  }
  // Runs both for the save button and after leaving. It closes the form only after a success, so
  // that a failed text remains available. The text is passed on as typed, since `changes.edit`
  // trims it.
  async function save(): Promise<boolean> {
    const isSaved = await onSave(text);
    if (isSaved) onClose();
    return isSaved;
  }
  return (
    <Form className="grid gap-2" onSubmit={() => unsavedText.submit(() => submit(save))}>
      <TextArea
        rows={2}
        autoFocus
        aria-label={t('assistant.settings.memory.entryLabel')}
        data-limit={memoryLimits.text}
        value={text}
        onChange={({ target }) => change({ text: target.value })}
        onKeyDown={({ key }) => key === 'Escape' && cancel()}
      />
      <div className="flex justify-end gap-2">
        <Button variant="secondary" size="sm" disabled={busy} onClick={cancel}>
          {t('assistant.settings.memory.cancel')}
        </Button>
        <Button type="submit" size="sm" disabled={!text.trim()} loading={busy}>
          {t('assistant.settings.memory.save')}
        </Button>
      </div>
    </Form>
  );
}
