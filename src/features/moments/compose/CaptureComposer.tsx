import '#base/unbuilt.ts';
import { useState } from 'react';
import type { KnowledgeFolderRecord } from '#features/projects/knowledge/calls.ts';
import { COMPOSE_TEXT_LIMIT } from '#features/recording/page/noteDrafts.ts';
import { isHttpUrl } from '#features/recording/page/isHttpUrl.ts';
import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Form } from '#ui/form/Form.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { AttachedFiles } from './AttachedFiles.tsx';
import { FolderSelect } from './FolderSelect.tsx';
import type { SubmitCompose } from './submission.ts';

interface CaptureComposerProps {
  mode: 'multimodal' | 'link';
  open: boolean;
  onClose: () => void;
  busy: boolean;
  folders: KnowledgeFolderRecord[];
  foldersError?: unknown;
  onRetryFolders?: () => unknown;
  onSubmit: SubmitCompose;
}

const empty = { title: '', text: '', uri: '', files: [] as File[], folderId: undefined };

/** Saves a link, or a text with files. What was typed stays until it is saved. */
export function CaptureComposer({
  mode,
  open,
  onClose,
  busy,
  folders,
  foldersError,
  onRetryFolders,
  onSubmit,
}: CaptureComposerProps) {
  const { t } = useTranslation();
  const [draft, setDraft] = useState<Omit<typeof empty, 'folderId'> & { folderId?: number }>(empty);
  const change = (part: Partial<typeof draft>) => setDraft((before) => ({ ...before, ...part }));
  const isLink = mode === 'link';
  const isFilled = isLink
    ? isHttpUrl(draft.uri)
    : draft.text.trim() !== '' || draft.files.length > 0;
  const hint = draft.uri.trim() ? t('record.linkInvalid') : t('record.pasteLinkFirst');

  async function submit(): Promise<void> {
    if (!isFilled || busy) return;
    const { folderId, ...content } = draft;
    const folder = folders.find(({ id }) => id === folderId);
    const knowledge = { folder_id: folder?.id, folder_name: folder?.name, tags: [] };
    if (await onSubmit({ ...content, knowledge })) setDraft(empty);
  }

  return (
    <FloatingSheet
      open={open}
      onClose={() => {
        if (!busy) onClose();
      }}
      closeOnBackdrop={isLink}
      title={t(isLink ? 'record.linkMode' : 'record.multimodalTitle')}
      width="min(30rem, 100%)"
    >
      <Form className="grid gap-4" onSubmit={() => void submit()}>
        {isLink && (
          <TextField
            type="url"
            label={t('record.pasteLink')}
            placeholder="https://…"
            data-autofocus=""
            disabled={busy}
            value={draft.uri}
            onChange={({ target }) => change({ uri: target.value })}
          />
        )}
        <TextField
          aria-label={t('record.titlePlaceholder')}
          placeholder={t('record.titlePlaceholder')}
          disabled={busy}
          value={draft.title}
          onChange={({ target }) => change({ title: target.value })}
        />
        {!isLink && (
          <>
            <TextArea
              rows={9}
              aria-label={t('record.composePlaceholder')}
              placeholder={t('record.composePlaceholder')}
              maxLength={COMPOSE_TEXT_LIMIT}
              readOnly={busy}
              value={draft.text}
              onChange={({ target }) => change({ text: target.value })}
            />
            <AttachedFiles
              files={draft.files}
              disabled={busy}
              onChange={(files) => change({ files })}
            />
          </>
        )}
        <FolderSelect
          value={draft.folderId}
          folders={folders}
          failure={foldersError}
          onRetry={onRetryFolders}
          disabled={busy}
          onChange={(folderId) => change({ folderId })}
        />
        {isLink && !isFilled && !busy && (
          <output className="text-[0.8125rem] text-muted">{hint}</output>
        )}
        <Button type="submit" loading={busy} disabled={!isFilled}>
          {t('record.saveToTimeline')}
        </Button>
      </Form>
    </FloatingSheet>
  );
}
