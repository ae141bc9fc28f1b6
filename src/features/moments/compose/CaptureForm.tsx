/*
 * Renders the controlled fields for a link or a text with files, and turns the draft into a
 * submission. The draft comes from the parent, and each field reports just the part it changes
 * through `change`. Typed and dictated text share one path that enforces the length limit. On
 * submit, the chosen folder id is resolved against the loaded folders before the content goes to
 * `onSubmit`.
 */
import { useId, useRef } from 'react';
import { isHttpUrl } from '#base/isHttpUrl.ts';
import { truncate } from '#base/truncate.ts';
import type { DictationStatus } from '#features/dictation/session.ts';
import { VoiceDictationButton } from '#features/dictation/VoiceDictationButton.tsx';
import type { KnowledgeFolderRecord } from '#features/knowledge/calls.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';
import { Form } from '#ui/form/Form.tsx';
import { TextArea } from '#ui/form/TextArea.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { AttachedFileList } from './AttachedFileList.tsx';
import { AttachFilesButton } from './AttachFilesButton.tsx';
import type { CaptureDraft } from './captureDrafts.ts';
import type { SheetMode } from './composeModes.ts';
import { FolderSelect } from './FolderSelect.tsx';
import './compose.css';
import { COMPOSE_TEXT_LIMIT } from './noteDrafts.ts';
import type { ComposeSubmission } from './submission.ts';

export interface CaptureFormProps {
  mode: SheetMode;
  /** Whether the content is being saved. */
  busy: boolean;
  folders?: KnowledgeFolderRecord[];
  foldersError?: unknown;
  /**
   * Pass this only when loading has failed: `FolderSelect` shows its failure view whenever a retry
   * function is present, even without an error.
   */
  onRetryFolders?: () => unknown;
  onSubmit: (submission: ComposeSubmission) => Promise<boolean>;
  isDictating: boolean;
  onDictation: (status: DictationStatus) => void;
  draft: CaptureDraft;
  change: (part: Partial<CaptureDraft>) => void;
}

type FieldsProps = Pick<
  CaptureFormProps,
  'busy' | 'isDictating' | 'onDictation' | 'draft' | 'change'
>;

/**
 * One shared array keeps the default identical between renders, whereas a literal in the parameter
 * list would be a new array each time.
 */
const noFolders: KnowledgeFolderRecord[] = [];

/** Renders the text field, with buttons for dictation and attachments. */
function TextFields({ draft, change, busy, isDictating, onDictation }: FieldsProps) {
  const { t } = useTranslation();
  // Shared with the dictation button, which gets it as `inputRef`.
  const field = useRef<HTMLTextAreaElement>(null);
  // The `maxLength` attribute limits only what the user types or pastes. Dictated text is set by
  // code, so it has to be cut here.
  const write = (text: string) => change({ text: truncate(text, COMPOSE_TEXT_LIMIT) });
  // During dictation the text is read-only, so typing can't mix with the dictated words, but files
  // can still be added and removed. The counter spreads the string to count code points: "a👍"
  // counts as 2, although its `length` is 3.
  return (
    <div className="grid gap-2">
      <TextArea
        ref={field}
        rows={9}
        aria-label={t('record.composePlaceholder')}
        placeholder={t('record.composePlaceholder')}
        maxLength={COMPOSE_TEXT_LIMIT}
        readOnly={busy || isDictating}
        value={draft.text}
        onChange={({ target }) => write(target.value)}
      />
      <div className="flex flex-wrap items-center gap-2">
        <AttachFilesButton
          files={draft.files}
          disabled={busy}
          onChange={(files) => change({ files })}
        />
        <VoiceDictationButton
          scene="note"
          value={draft.text}
          disabled={busy}
          inputRef={field}
          onChange={write}
          onStatusChange={onDictation}
        />
        <output className="ml-auto text-xs text-faint tabular-nums">
          {t('record.characterCount', { count: [...draft.text].length })}
        </output>
      </div>
      <AttachedFileList
        files={draft.files}
        disabled={busy}
        onChange={(files) => change({ files })}
      />
    </div>
  );
}

/** Renders the fields of a moment without a recording: a link, or a text with files. */
export function CaptureForm({
  mode,
  busy,
  folders = noFolders,
  foldersError,
  onRetryFolders,
  onSubmit,
  isDictating,
  onDictation,
  draft,
  change,
}: CaptureFormProps) {
  const { t } = useTranslation();
  const hintId = useId();
  const isWide = useTabletOrWider();
  const isLink = mode === 'link';
  // A link needs a valid HTTP address. Otherwise one file is enough without text, while a text of
  // spaces alone doesn't count.
  const isFilled = isLink
    ? isHttpUrl(draft.uri)
    : draft.text.trim() !== '' || draft.files.length > 0;
  // The hint explains the disabled button, and only links have one. An empty or blank field asks
  // for a link, and "abc" is reported as invalid.
  const showsHint = isLink && !isFilled && !busy;

  async function submit(): Promise<boolean> {
    // Repeats the button's conditions so that nothing is sent if the form is submitted in another
    // way. False means that `onSubmit` wasn't called.
    if (!isFilled || busy || isDictating) return false;
    // The folder id is sent as part of `knowledge`, and `isSaving` is only state of the form. Any
    // other field of the draft goes into the submission, including fields added to `CaptureDraft`
    // later.
    const { folderId, isSaving: _, ...content } = draft;
    // If the id isn't in the list, for example 7 when only folders 3 and 5 are loaded, the content
    // is submitted without a folder id or name.
    const folder = folders.find(({ id }) => id === folderId);
    const knowledge = { folder_id: folder?.id, folder_name: folder?.name, tags: [] };
    return onSubmit({ ...content, knowledge });
  }

  return (
    <Form className="relative grid gap-4" onSubmit={submit}>
      {busy && (
        <output className="vl-capture__busy">
          <Spinner size={18} />
          {t('record.processingContent')}
        </output>
      )}
      {isLink && (
        <TextField
          type="url"
          required
          label={t('record.pasteLink')}
          placeholder="https://…"
          // Focus the field only on wide screens. On a phone, the on-screen keyboard would cover the form.
          data-autofocus={isWide ? '' : undefined}
          disabled={busy}
          value={draft.uri}
          onChange={({ target }) => change({ uri: target.value })}
        />
      )}
      <TextField
        label={t('record.titlePlaceholder')}
        disabled={busy}
        value={draft.title}
        onChange={({ target }) => change({ title: target.value })}
      />
      {!isLink && (
        <TextFields
          draft={draft}
          change={change}
          busy={busy}
          isDictating={isDictating}
          onDictation={onDictation}
        />
      )}
      <FolderSelect
        value={draft.folderId}
        folders={folders}
        failure={foldersError}
        onRetry={onRetryFolders}
        disabled={busy}
        onChange={(folderId) => change({ folderId })}
      />
      {showsHint && (
        <output id={hintId} className="text-[0.8125rem] text-muted">
          {t(draft.uri.trim() ? 'record.linkInvalid' : 'record.pasteLinkFirst')}
        </output>
      )}
      <Button
        type="submit"
        loading={busy}
        disabled={!isFilled || isDictating}
        aria-describedby={showsHint ? hintId : undefined}
      >
        {t('record.saveToTimeline')}
      </Button>
    </Form>
  );
}
