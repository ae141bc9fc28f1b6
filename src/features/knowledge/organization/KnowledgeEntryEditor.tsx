import { useState } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { errorCode, isNotFoundError } from '#transport/failures/errors.ts';
import { Button } from '#ui/base/Button.tsx';
import { Form } from '#ui/form/Form.tsx';
import { useUnsavedText } from '#ui/saving/useUnsavedText.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import { knowledgeApi } from './api.ts';
import type { KnowledgeDraft, KnowledgeEntryRecord } from './calls.ts';
import {
  type CheckedField,
  draftOf,
  emptyDraft,
  isSameDraft,
  knowledgeDraftError,
  trimmedDraft,
} from './draft.ts';
import { KnowledgeFields } from './KnowledgeFields.tsx';

interface KnowledgeEntryEditorProps {
  /** Undefined while the window is closed. Without `entry`, the window creates a new entry. */
  edited?: { entry?: KnowledgeEntryRecord };
  onEdit: (edited: { entry: KnowledgeEntryRecord }) => void;
  onClose: () => void;
  onSaved: () => void;
}

export function KnowledgeEntryEditor({ edited, ...actions }: KnowledgeEntryEditorProps) {
  const { t } = useTranslation();
  const saving = useSaving();
  return (
    <FloatingSheet
      open={edited !== undefined}
      onClose={() => !saving.saving && actions.onClose()}
      // A click beside the window must not discard a long text.
      closeOnBackdrop={false}
      title={t(edited?.entry ? 'enterprise.editTitle' : 'enterprise.createTitle')}
      width="min(40rem, 100%)"
    >
      {edited && (
        <EntryForm key={edited.entry?.etag} opened={edited.entry} {...saving} {...actions} />
      )}
    </FloatingSheet>
  );
}

interface EntryFormProps
  extends ReturnType<typeof useSaving>, Omit<KnowledgeEntryEditorProps, 'edited'> {
  opened?: KnowledgeEntryRecord;
}

const isConflict = (failure: unknown) => errorCode(failure) === 'KNOWLEDGE_ETAG_MISMATCH';

function EntryForm({ opened, saving, save, onEdit, onClose, onSaved }: EntryFormProps) {
  const { t } = useTranslation();
  /** The entry that is changed. Undefined if saving creates a new one. */
  const [entry, setEntry] = useState(opened);
  const openedDraft = opened ? draftOf(opened) : emptyDraft;
  const [draft, setDraft] = useState(openedDraft);
  const [wrong, setWrong] = useState<CheckedField>();
  const [conflicted, setConflicted] = useState(false);
  const [loadFailure, setLoadFailure] = useState<string>();
  /** Only the author may change the visibility, because other users could lock themselves out. */
  const isAuthor = useAuthStore(({ user }) => !entry || entry.creator_user_id === user?.id);
  const unsavedText = useUnsavedText(
    isSameDraft(draft, openedDraft) ? '' : `${draft.title}\n\n${draft.content}`,
  );

  const change = (changes: Partial<KnowledgeDraft>) => {
    setDraft((before) => ({ ...before, ...changes }));
    if (!('visibility' in changes)) setWrong(undefined);
  };

  async function update({ id, etag }: KnowledgeEntryRecord, wanted: KnowledgeDraft) {
    try {
      await knowledgeApi.updateKnowledge(id, wanted, etag);
    } catch (failure) {
      if (isConflict(failure)) setConflicted(true);
      if (isNotFoundError(failure)) {
        // Somebody else has deleted the entry, so the next attempt creates a new one.
        setEntry(undefined);
        // The author may have made the entry private, so a new entry with the same text must not be public.
        if (!isAuthor) change({ visibility: 'private' });
      }
      throw failure;
    }
  }

  function messageOf(failure: unknown) {
    if (isNotFoundError(failure)) return undefined;
    return t(isConflict(failure) ? 'enterprise.conflict' : 'common.saveFailed');
  }

  async function saveEntry(): Promise<boolean> {
    const field = knowledgeDraftError(draft);
    setWrong(field);
    if (field) return false;
    setConflicted(false);
    setLoadFailure(undefined);
    const wanted = trimmedDraft(draft);
    const saved = await save(
      () => (entry ? update(entry, wanted) : knowledgeApi.createKnowledge(wanted)),
      messageOf,
    );
    if (saved) onSaved();
    return saved;
  }

  function cancel(): void {
    unsavedText.cancel();
    onClose();
  }

  /** Replaces the user's text by the newest version of the entry, and offers the user's text for copying. */
  const loadLatest = ({ id }: KnowledgeEntryRecord) =>
    save(async () => {
      try {
        onEdit({ entry: await knowledgeApi.getKnowledge(id) });
      } catch (failure) {
        setLoadFailure(errorMessage(failure));
      }
    });

  return (
    <Form className="grid gap-4" onSubmit={() => unsavedText.submit(saveEntry)}>
      {loadFailure && <ErrorNotice message={loadFailure} />}
      {entry && conflicted && (
        <Button
          variant="secondary"
          className="justify-self-start"
          disabled={saving}
          onClick={() => loadLatest(entry)}
        >
          {t('enterprise.loadLatest')}
        </Button>
      )}
      <KnowledgeFields
        draft={draft}
        wrong={wrong}
        canChangeVisibility={isAuthor}
        // Text that is typed during the request would be lost.
        disabled={saving}
        onChange={change}
      />
      <SheetActions sticky busy={saving} onCancel={cancel} />
    </Form>
  );
}
