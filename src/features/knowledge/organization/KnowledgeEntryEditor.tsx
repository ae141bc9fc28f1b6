import { useState } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { errorCode, isNotFoundError } from '#transport/failures/errors.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Form } from '#ui/form/Form.tsx';
import { SelectField } from '#ui/form/SelectField.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { useOfferedWords } from '#ui/saving/useOfferedWords.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import { knowledgeApi } from './api.ts';
import type { KnowledgeDraft, KnowledgeEntryRecord } from './calls.ts';
import { draftOf, emptyDraft, isSameDraft, knowledgeDraftError, trimmedDraft } from './draft.ts';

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
        <EntryFields key={edited.entry?.etag} entry={edited.entry} {...saving} {...actions} />
      )}
    </FloatingSheet>
  );
}

interface EntryFieldsProps
  extends ReturnType<typeof useSaving>, Omit<KnowledgeEntryEditorProps, 'edited'> {
  entry?: KnowledgeEntryRecord;
}

const sourceTypes = ['manual', 'link', 'file'] as const;
const visibilities = ['organization', 'private'] as const;

function EntryFields({ entry, saving, save, onEdit, onClose, onSaved }: EntryFieldsProps) {
  const { t } = useTranslation();
  const [opened] = useState(() => (entry ? draftOf(entry) : emptyDraft));
  const [draft, setDraft] = useState(opened);
  const [wrong, setWrong] = useState<ReturnType<typeof knowledgeDraftError>>();
  const [conflicted, setConflicted] = useState(false);
  const [loadFailure, setLoadFailure] = useState<string>();
  /** Set when somebody else has deleted the entry. Saving then creates a new one. */
  const [isGone, setGone] = useState(false);
  /** Only the author may change the visibility, because other users could lock themselves out. */
  const isAuthor = useAuthStore(({ user }) => !entry || entry.creator_user_id === user?.id);
  const { follow, giveUp } = useOfferedWords(
    'organizationKnowledge',
    isSameDraft(draft, opened) ? '' : `${draft.title}\n\n${draft.content}`,
  );

  const change = (changes: Partial<KnowledgeDraft>) => {
    setDraft((before) => ({ ...before, ...changes }));
    if (!('visibility' in changes)) setWrong(undefined);
  };

  async function submit(): Promise<boolean> {
    const field = knowledgeDraftError(draft);
    setWrong(field);
    if (field) return false;
    setConflicted(false);
    setLoadFailure(undefined);
    const wanted = trimmedDraft(draft);
    const saved = await save(
      () =>
        entry && !isGone
          ? knowledgeApi.updateKnowledge(entry.id, wanted, entry.etag)
          : knowledgeApi.createKnowledge(wanted),
      (failure) => {
        const isConflict = errorCode(failure) === 'KNOWLEDGE_ETAG_MISMATCH';
        setConflicted(isConflict);
        if (isNotFoundError(failure)) {
          setGone(true);
          // The author may have made the entry private, so a new entry with the same text must not be public.
          if (!isAuthor) change({ visibility: 'private' });
          return undefined;
        }
        return t(isConflict ? 'enterprise.conflict' : 'common.saveFailed');
      },
    );
    if (saved) onSaved();
    return saved;
  }

  function cancel(): void {
    giveUp();
    onClose();
  }

  /** Replaces the user's text by the newest version of the entry, and offers the user's text for copying. */
  const loadLatest = () =>
    save(async () => {
      try {
        onEdit({ entry: await knowledgeApi.getKnowledge(entry!.id) });
      } catch (failure) {
        setLoadFailure(errorMessage(failure));
      }
    });

  return (
    <Form className="grid gap-4" onSubmit={() => follow(submit())}>
      {loadFailure && <ErrorNotice message={loadFailure} />}
      {conflicted && (
        <Button
          variant="secondary"
          className="justify-self-start"
          disabled={saving}
          onClick={loadLatest}
        >
          {t('enterprise.loadLatest')}
        </Button>
      )}
      {/* Disable the fields, because text that is typed during the request would be lost. */}
      <fieldset disabled={saving} className="grid min-w-0 gap-4">
        <TextField
          data-autofocus
          label={t('enterprise.titleLabel')}
          maxLength={200}
          value={draft.title}
          error={wrong === 'title' && t('enterprise.titleRequired')}
          onChange={({ target }) => change({ title: target.value })}
        />
        <TextArea
          rows={10}
          label={t('enterprise.contentLabel')}
          value={draft.content}
          error={wrong === 'content' && t('enterprise.contentRequired')}
          onChange={({ target }) => change({ content: target.value })}
        />
        <div className="grid gap-4 sm:grid-cols-2">
          <SelectField
            label={t('enterprise.source')}
            value={draft.source_type}
            options={sourceTypes.map((value) => ({
              value,
              label: t(`enterprise.sourceType.${value}`),
            }))}
            onChange={(source_type) => change({ source_type })}
          />
          {(isAuthor || isGone) && (
            <SelectField
              label={t('enterprise.visibility')}
              value={draft.visibility}
              options={visibilities.map((value) => ({
                value,
                label: t(`enterprise.visibilityType.${value}`),
              }))}
              onChange={(visibility) => change({ visibility })}
            />
          )}
        </div>
        {draft.source_type !== 'manual' && (
          <TextField
            // Don't use `type="url"`, because the browser would show its own message for an invalid address.
            inputMode={draft.source_type === 'link' ? 'url' : 'text'}
            label={t('enterprise.sourceUrl')}
            placeholder={t('enterprise.sourceUrlPlaceholder')}
            value={draft.source_uri ?? ''}
            error={wrong === 'source_uri' && t('enterprise.sourceUrlInvalid')}
            onChange={({ target }) => change({ source_uri: target.value })}
          />
        )}
      </fieldset>
      <p className="text-sm text-muted">
        {t(
          draft.visibility === 'organization'
            ? 'enterprise.organizationHint'
            : 'enterprise.privateHint',
        )}
      </p>
      <SheetActions busy={saving} onCancel={cancel} />
    </Form>
  );
}
