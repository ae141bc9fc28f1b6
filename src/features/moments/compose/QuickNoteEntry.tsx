import { type DragEvent, useEffect, useState } from 'react';
import { afterUserBlocking } from '#base/awaited.ts';
import { readDraftFiles } from '#transport/session/draftFiles.ts';
import {
  hasNoteDraft,
  noteDraftAttachments,
  noteFiles,
  setNoteDraftAttachments,
} from './noteDrafts.ts';
import { holdTouchKeyboard } from '#ui/markdownEditor/keyboardHold.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import { useLasting } from '#ui/status/useLasting.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import './compose.css';
import type { NoteComposerEditorProps } from './NoteComposerEditor.tsx';
import { noteOnTheWay } from './notesOnTheWay.ts';
import { useAddFiles } from './useAddFiles.ts';

type QuickNoteEntryProps = Omit<NoteComposerEditorProps, 'autoFocus' | 'onFold'>;

interface PlaceholderProps extends Pick<QuickNoteEntryProps, 'owner' | 'busy' | 'placeholder'> {
  /** Somebody wants to write, and the editor is still to come. */
  loading?: boolean;
  /** The user has just folded the note by a key, and goes on from here. */
  focused?: boolean;
  onOpen?: () => void;
}

/** Looks like the folded composer. */
function Placeholder({
  owner,
  busy,
  placeholder,
  loading = false,
  focused = false,
  onOpen,
}: PlaceholderProps) {
  const { t } = useTranslation();
  const isSlow = useLasting(loading);
  const addFiles = useAddFiles(noteDraftAttachments(owner), (files) =>
    setNoteDraftAttachments(owner, files),
  );
  function drop(event: DragEvent): void {
    event.preventDefault();
    if (busy || event.dataTransfer.files.length === 0) return;
    addFiles(event.dataTransfer.files);
    onOpen?.();
  }
  return (
    // oxlint-disable-next-line jsx-a11y/no-noninteractive-element-interactions -- files may fall anywhere on it
    <section
      aria-label={t('ui2.home.noteLabel')}
      className="vl-quick-note"
      data-folded=""
      onDragOver={(event) => event.preventDefault()}
      onDrop={drop}
    >
      <button
        type="button"
        // oxlint-disable-next-line jsx-a11y/no-autofocus -- the focus stays where it was
        autoFocus={focused}
        className="vl-quick-note__placeholder vl-reach"
        disabled={busy}
        onClick={({ clientY }) => {
          holdTouchKeyboard(clientY);
          onOpen?.();
        }}
        onFocus={() => void NoteComposer.preload()}
      >
        {placeholder}
        {isSlow && <Spinner size={14} />}
      </button>
    </section>
  );
}

const NoteComposer = lazyPart<NoteComposerEditorProps>(
  'note-composer',
  async () => (await import('./NoteComposerEditor.tsx')).NoteComposerEditor,
  ({ onRetry, failure, owner, busy, placeholder }) => (
    <Placeholder
      owner={owner}
      busy={busy}
      placeholder={placeholder}
      loading={failure === undefined}
      onOpen={failure === undefined ? undefined : () => void onRetry()}
    />
  ),
);

/** Its editor comes when the user wants to write, or has begun to earlier. */
function NewNote(note: QuickNoteEntryProps) {
  const [hasDraft] = useState(() => hasNoteDraft(note.owner));
  const [state, setState] = useState<'folded' | 'foldedByKey' | 'open' | 'asked'>(
    hasDraft ? 'open' : 'folded',
  );
  useEffect(() => {
    if (hasDraft) return undefined;
    // An earlier page may have left a note of nothing but files.
    return afterUserBlocking(() => {
      const open = ({ length }: File[]) =>
        length > 0 && setState((now) => (now === 'folded' ? 'open' : now));
      readDraftFiles(noteFiles, { inTab: true }).then(open, () => {});
    });
  }, [hasDraft]);
  return state === 'open' || state === 'asked' ? (
    <NoteComposer
      {...note}
      // oxlint-disable-next-line jsx-a11y/no-autofocus -- only after the user has asked to write
      autoFocus={state === 'asked'}
      onFold={({ byKey }) => setState(byKey ? 'foldedByKey' : 'folded')}
    />
  ) : (
    <Placeholder
      owner={note.owner}
      busy={note.busy}
      placeholder={note.placeholder}
      focused={state === 'foldedByKey'}
      onOpen={() => setState('asked')}
    />
  );
}

/** A note in a few words. One that the user left while it was being saved stays busy until that has ended. */
export function QuickNoteEntry(note: QuickNoteEntryProps) {
  const [earlier, setEarlier] = useState(() => noteOnTheWay(note.owner));
  useEffect(() => {
    const end = () => setEarlier(undefined);
    earlier?.then(end, end);
  }, [earlier]);
  return (
    <NewNote key={earlier ? 'saving' : 'new'} {...note} busy={note.busy || earlier !== undefined} />
  );
}
