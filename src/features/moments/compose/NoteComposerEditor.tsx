import {
  type DragEvent,
  type KeyboardEvent,
  type MouseEvent,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
} from 'react';
import { VoiceDictationButton } from '#features/dictation/VoiceDictationButton.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { isComposing } from '#ui/environment/isComposing.ts';
import { bringIntoView } from '#ui/geometry/bringIntoView.ts';
import { focusEditorAtCaret } from '#ui/markdownEditor/focusEditorAtCaret.ts';
import { MarkdownEditor } from '#ui/markdownEditor/MarkdownEditor.tsx';
import { placeCaret } from '#ui/markdownEditor/placeCaret.ts';
import {
  type MarkdownEditorHandle,
  useMarkdownEditor,
} from '#ui/markdownEditor/useMarkdownEditor.ts';
import { useUnsavedTextToast } from '#ui/saving/useUnsavedTextToast.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { AttachedFileList } from './AttachedFileList.tsx';
import { AttachFilesButton } from './AttachFilesButton.tsx';
import { fallbackMomentTitle } from './fallbackMomentTitle.ts';
import { KnowledgeFolderPicker } from './KnowledgeFolderPicker.tsx';
import './compose.css';
import { COMPOSE_TEXT_LIMIT } from './noteDrafts.ts';
import { saveNote, saveNoteWithFiles } from './pendingNotes.ts';
import type { SubmitCompose } from './submission.ts';
import { useAddFiles } from './useAddFiles.ts';
import { useEditorDictation } from './useEditorDictation.ts';
import { useFolding } from './useFolding.ts';
import { useNoteDraft } from './useNoteDraft.ts';
import { useReturningNotes } from './useReturningNotes.ts';

export interface NoteComposerEditorProps {
  /** The id of the user who writes the note. Each user has a separate draft. */
  owner: string;
  /** Whether the note is still being saved since an earlier visit to the page. */
  busy: boolean;
  onSubmit: SubmitCompose;
  /** Shown in the editor while the note is empty. */
  placeholder: string;
  /** Set when the user has just opened the editor, so that typing can begin at once. */
  autoFocus?: boolean;
  /** Called when the user leaves the empty note, so that the parent can show the folded composer. */
  onFold: () => void;
}

const charactersIn = (text: string): number => [...text].length;

/** Renders the editor for a note in Markdown, with attachments and a knowledge folder. */
export function NoteComposerEditor({
  owner,
  busy: isPending,
  onSubmit,
  placeholder,
  autoFocus = false,
  onFold,
}: NoteComposerEditorProps) {
  const { t } = useTranslation();
  const show = useToast();
  const offerWords = useUnsavedTextToast();
  const [isSaving, lockWhile] = useOneAtATime();
  const busy = isPending || isSaving;
  const root = useRef<HTMLElement>(null);
  const note = useNoteDraft(owner);
  const { title, folder, files, markdown, change, setFiles } = note;
  const [hasNoText, setHasNoText] = useState(markdown.trim() === '');
  const editor = useMarkdownEditor({
    initialMarkdown: markdown,
    label: t('ui2.home.noteLabel'),
    placeholder,
    onChange(changed, transaction) {
      setHasNoText(changed.isEmpty);
      dictation.handleChange(transaction);
      note.handleTextChange(() => changed.getMarkdown());
    },
    onPictures: (pictures) => addFiles(pictures),
    onSubmit: () => void save(),
  });
  const dictation = useEditorDictation(editor);
  const addFiles = useAddFiles(files, setFiles);

  const hasContent = !hasNoText || files.length > 0;
  const isEmpty = !hasContent && title.trim() === '' && !folder && !dictation.isActive;
  const { isFolded, expand, handlers } = useFolding(root, { isEmpty, onFold });

  const begin = useEffectEvent((opened: MarkdownEditorHandle) => {
    if (autoFocus) {
      if (focusEditorAtCaret(opened)) expand();
      else onFold();
    } else {
      // Dictated text begins at the caret, so put the caret at the end of a restored draft.
      opened.view.dispatch(placeCaret(opened.state.tr));
    }
  });
  useEffect(() => {
    if (editor) begin(editor);
  }, [editor]);
  const isWritable = !busy && !dictation.isActive;
  const refocuses = useRef(false);
  function refocus(): void {
    if (!refocuses.current) return;
    refocuses.current = false;
    const focused = document.activeElement;
    if (focused === document.body || root.current!.contains(focused)) editor!.view.dom.focus();
  }
  const refocusNow = useEffectEvent(refocus);
  useEffect(() => {
    editor?.setEditable(isWritable, false);
    if (editor && isWritable) refocusNow();
  }, [editor, isWritable]);
  useReturningNotes(note, isWritable ? editor : undefined);

  async function save(): Promise<void> {
    if (!editor || !isWritable) return;
    const text = editor.getMarkdown();
    if (!text.trim() && files.length === 0) return;
    if (charactersIn(text) > COMPOSE_TEXT_LIMIT) {
      show(t('ui2.home.noteTooLong'), 'error');
      return;
    }
    const words = editor.getText({ blockSeparator: '\n' });
    const submission = {
      title: title.trim() || (words.trim() && fallbackMomentTitle(words, '', '')),
      text,
      uri: '',
      files,
      knowledge: { folder_id: folder?.id, folder_name: folder?.name, tags: [] },
    };
    const submit = () => onSubmit(submission);
    function clear(): void {
      // Keep this change out of the history. Otherwise, undo would insert the saved text into the next note.
      if (!editor!.isDestroyed)
        editor!.chain().setMeta('addToHistory', false).clearContent(true).run();
      note.clear();
    }
    if (files.length > 0) {
      await lockWhile(async () => {
        if (await saveNoteWithFiles(owner, submit)) clear();
      });
      return;
    }
    void saveNote({ title, folder, markdown: text }, submit, offerWords);
    clear();
    refocus();
  }
  /**
   * Returns the focus to the editor as soon as the user can write again, but not on a touch device, where the on-screen
   * keyboard would open again.
   */
  function refocusLater({ detail: clicks }: MouseEvent): void {
    refocuses.current = clicks === 0 || !window.matchMedia('(pointer: coarse)').matches;
  }
  function leaveTitle(event: KeyboardEvent): void {
    if (event.key !== 'Enter' || isComposing(event.nativeEvent)) return;
    event.preventDefault();
    if (event.metaKey || event.ctrlKey) {
      refocuses.current = true;
      void save();
    } else editor?.commands.focus('start');
  }
  function drop(event: DragEvent): void {
    if (event.dataTransfer.files.length === 0) return;
    event.preventDefault();
    if (busy) return;
    addFiles(event.dataTransfer.files);
    expand();
  }

  const count = charactersIn(markdown);
  const isSavable = hasContent && !dictation.isActive;
  return (
    // oxlint-disable-next-line jsx-a11y/no-noninteractive-element-interactions -- it hears of its fields
    <section
      ref={root}
      // Safari doesn't focus a clicked button, but the nearest element around it that can have the focus. Outside the
      // note, that would fold an empty note.
      tabIndex={-1}
      aria-label={t('ui2.home.noteLabel')}
      className="vl-quick-note"
      data-folded={isFolded || undefined}
      onDragOver={(event) => event.preventDefault()}
      onDrop={drop}
      {...handlers}
    >
      {!isFolded && (
        <input
          className="vl-quick-note__title"
          aria-label={t('ui2.home.titlePlaceholder')}
          placeholder={t('ui2.home.titlePlaceholder')}
          maxLength={200}
          disabled={busy}
          value={title}
          onChange={({ target }) => change({ title: target.value })}
          // A dictation may end while the user writes the title. The focus must stay here then.
          onFocus={() => void (refocuses.current = false)}
          onKeyDown={leaveTitle}
        />
      )}
      <MarkdownEditor editor={editor} className="vl-quick-note__text" />
      <AttachedFileList files={files} disabled={busy} onChange={setFiles} />
      {!isFolded && (
        // In a low window, "Save" may be below the edge. A restored draft must not scroll the page when it appears.
        <footer
          ref={autoFocus ? bringIntoView : undefined}
          className="-mr-0.5 -ml-1.5 flex flex-wrap items-center gap-1"
        >
          <AttachFilesButton files={files} disabled={busy} onChange={setFiles} />
          <KnowledgeFolderPicker
            value={folder}
            disabled={busy}
            onChange={(chosen) => change({ folder: chosen })}
          />
          <VoiceDictationButton
            scene="note"
            disabled={busy}
            onClick={refocusLater}
            {...dictation.target}
          />
          {count > 0 && (
            <span
              className="vl-quick-note__count"
              data-over={count > COMPOSE_TEXT_LIMIT || undefined}
            >
              {t('record.characterCount', { count })}
            </span>
          )}
          <Button
            size="sm"
            className={cn('ml-auto', !isSavable && 'opacity-45')}
            loading={busy}
            // A double click would move the focus out of the text if the first click disabled the button.
            aria-disabled={!isSavable}
            onMouseDown={(event) => !isSavable && event.preventDefault()}
            tooltip={t('ui2.home.saveShortcut')}
            onClick={(event) => {
              refocusLater(event);
              void save();
            }}
          >
            {t('record.saveToTimeline')}
          </Button>
        </footer>
      )}
    </section>
  );
}
