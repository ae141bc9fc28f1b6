/*
 * Opens a window with one name field, used both to create and to rename a folder. `FolderEditor`
 * decides whether the window is open and runs the save one at a time, while `NameForm` keeps the
 * typed text and the failure. A save goes from the form through `run` to the parent's `onSave`,
 * and a rejection comes back the same way to be shown.
 */
import { useState } from 'react';
import { normalizeName } from '#base/normalizeName.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { Form } from '#ui/form/Form.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { EditorSheet } from '#ui/saving/EditorSheet.tsx';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import type { KnowledgeFolderRecord } from '../calls.ts';

interface FolderEditorProps {
  /** Undefined while the window is closed. Without `folder`, the window creates a new folder. */
  edited?: { folder?: KnowledgeFolderRecord };
  /** Saves the folder and closes the window. If the promise is rejected, the window comes back and shows an error. */
  onSave: (name: string) => Promise<unknown>;
  onClose: () => void;
}

/** Asks the user for the name of a folder. */
export function FolderEditor({ edited, onSave, onClose }: FolderEditorProps) {
  const { t } = useTranslation();
  const [busy, run] = useOneAtATime();
  // The form exists only while `edited` is set, so each opening starts with the right name and
  // without an old error. The parent should therefore keep `edited` set until the save has
  // succeeded; clearing it earlier would discard the text and the error.
  return (
    <EditorSheet
      hidesWhileSaving
      open={edited !== undefined}
      saving={busy}
      onClose={onClose}
      title={t(edited?.folder ? 'knowledge.rename' : 'knowledge.createFolder')}
      width="min(26rem, 100%)"
    >
      {edited && (
        <NameForm
          folder={edited.folder}
          busy={busy}
          onSave={(name) => run(() => onSave(name))}
          onClose={onClose}
        />
      )}
    </EditorSheet>
  );
}

/**
 * `onSave` is here the version wrapped in `run`, which is what makes `busy` true during the save.
 */
interface NameFormProps extends Omit<FolderEditorProps, 'edited'> {
  folder?: KnowledgeFolderRecord;
  busy: boolean;
}

function NameForm({ folder, busy, onSave, onClose }: NameFormProps) {
  const { t } = useTranslation();
  // A rename starts with the current name, a new folder with an empty field.
  const [typed, setTyped] = useState(folder?.name ?? '');
  const [failed, setFailed] = useState(false);
  const name = normalizeName(typed);

  // Resolves to true only after a successful save. An empty name and a rejected save both give
  // false, but only the rejection shows an error.
  async function submit(): Promise<boolean> {
    if (!name) return false;
    // Clears the error of the last attempt, so that it doesn't show during or after a successful
    // retry.
    setFailed(false);
    try {
      await onSave(name);
      return true;
    } catch {
      setFailed(true);
      return false;
    }
  }

  return (
    <Form className="grid gap-4" onSubmit={submit}>
      <TextField
        data-autofocus
        label={t('knowledge.folderName')}
        placeholder={t('knowledge.folderPlaceholder')}
        maxLength={128}
        value={typed}
        onChange={({ target }) => setTyped(target.value)}
      />
      {failed && <ErrorNotice message={t('knowledge.saveFailed')} />}
      <SheetActions busy={busy} disabled={!name} onCancel={onClose}>
        {t(folder ? 'knowledge.rename' : 'knowledge.create')}
      </SheetActions>
    </Form>
  );
}
