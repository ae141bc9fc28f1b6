import '#base/unbuilt.ts';
import { type DragEvent, type KeyboardEvent, useState } from 'react';
import {
  clearNoteDraft,
  COMPOSE_TEXT_LIMIT,
  hasNoteDraft,
  mergeDraftFiles,
  noteDraftAttachments,
  readNoteDraft,
  setNoteDraftAttachments,
  writeNoteDraft,
} from '#features/recording/page/noteDrafts.ts';
import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { AttachedFiles } from './AttachedFiles.tsx';
import type { SubmitCompose } from './submission.ts';

interface QuickNoteEntryProps {
  /** Whose note it is: every user has a draft of their own. */
  owner: string;
  busy: boolean;
  onSubmit: SubmitCompose;
  collapsible?: boolean;
}

const emptyNote = { title: '', markdown: '' };

/** A note in a few words, to which files can be dropped. It is kept until it is saved. */
export function QuickNoteEntry({
  owner,
  busy,
  onSubmit,
  collapsible = false,
}: QuickNoteEntryProps) {
  const { t } = useTranslation();
  const show = useToast();
  const [note, setNote] = useState(() => readNoteDraft(owner) ?? emptyNote);
  const [files, setFiles] = useState(() => noteDraftAttachments(owner));
  const [isOpen, setOpen] = useState(() => hasNoteDraft(owner));
  const isFilled = note.markdown.trim() !== '' || files.length > 0;

  function write(part: Partial<typeof note>): void {
    const next = { ...note, ...part };
    setNote(next);
    writeNoteDraft(owner, next);
  }
  function attach(next: File[]): void {
    setFiles(next);
    setNoteDraftAttachments(owner, next);
  }
  function drop(event: DragEvent): void {
    event.preventDefault();
    if (busy) return;
    const merged = mergeDraftFiles(files, event.dataTransfer.files);
    if (merged.skippedKey) show(t(merged.skippedKey), 'error');
    attach(merged.files);
    setOpen(true);
  }

  async function save(): Promise<void> {
    if (!isFilled || busy) return;
    if ([...note.markdown].length > COMPOSE_TEXT_LIMIT) {
      show(t('ui2.home.noteTooLong'), 'error');
      return;
    }
    const { title, markdown: text } = note;
    const knowledge = { tags: [] };
    if (!(await onSubmit({ title: title.trim(), text, uri: '', files, knowledge }))) return;
    clearNoteDraft(owner);
    setNote(emptyNote);
    setFiles([]);
    setOpen(false);
  }
  function saveByKey(event: KeyboardEvent): void {
    if (event.key !== 'Enter' || !(event.metaKey || event.ctrlKey)) return;
    event.preventDefault();
    void save();
  }

  return (
    // oxlint-disable-next-line jsx-a11y/no-noninteractive-element-interactions -- it hears of its fields
    <section
      aria-label={t('ui2.home.noteLabel')}
      className="rounded-lg border border-line bg-panel p-3 transition-colors focus-within:border-line-strong"
      onDragOver={(event) => event.preventDefault()}
      onDrop={drop}
      onFocus={() => setOpen(true)}
      onKeyDown={saveByKey}
    >
      {isOpen && (
        <input
          className="w-full bg-transparent px-1 pb-1 font-medium outline-none placeholder:text-faint"
          aria-label={t('ui2.home.titlePlaceholder')}
          placeholder={t('ui2.home.titlePlaceholder')}
          maxLength={200}
          disabled={busy}
          value={note.title}
          onChange={({ target }) => write({ title: target.value })}
        />
      )}
      <textarea
        className={cn(
          'field-sizing-content max-h-80 w-full resize-none bg-transparent px-1 text-sm outline-none placeholder:text-muted',
          isOpen ? 'min-h-20' : 'min-h-6',
        )}
        rows={1}
        aria-label={t('ui2.home.noteLabel')}
        placeholder={t(collapsible ? 'ui2.shellPages.home.quickNote' : 'ui2.home.notePlaceholder')}
        readOnly={busy}
        value={note.markdown}
        onChange={({ target }) => write({ markdown: target.value })}
      />
      {isOpen && (
        <div className="mt-2 flex flex-wrap items-end justify-between gap-2">
          <AttachedFiles files={files} disabled={busy} onChange={attach} />
          <Button
            size="sm"
            className="ml-auto"
            loading={busy}
            disabled={!isFilled}
            tooltip={t('ui2.home.saveShortcut')}
            onClick={() => void save()}
          >
            {t('record.saveToTimeline')}
          </Button>
        </div>
      )}
    </section>
  );
}
