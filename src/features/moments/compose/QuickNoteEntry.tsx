import { type DragEvent, useEffect, useLayoutEffect, useState } from 'react';
import { preloadWhenIdle } from '#base/preloadWhenIdle.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import { openWithKeyboard } from '#ui/markdownEditor/keyboardHold.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { useUnsavedTextToast } from '#ui/saving/useUnsavedTextToast.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { useLasting } from '#ui/status/useLasting.ts';
import type { NoteComposerEditorProps } from './NoteComposerEditor.tsx';
import './compose.css';
import {
  hasNoteDraft,
  noteDraftAttachments,
  setNoteDraftAttachments,
  writeNoteDraft,
} from './noteDrafts.ts';
import { pendingNote, receiveUnsavedNotes } from './pendingNotes.ts';
import { useAddFiles } from './useAddFiles.ts';

type NewNoteProps = Omit<NoteComposerEditorProps, 'autoFocus' | 'onFold'>;

interface PlaceholderProps extends Pick<NewNoteProps, 'owner' | 'busy' | 'placeholder'> {
  /** Set when the user has opened the editor and its code is still loading. */
  loading?: boolean;
  onOpen?: () => void;
}

/** Renders a button that looks like the folded composer, until the editor is needed. */
function Placeholder({ owner, busy, placeholder, loading = false, onOpen }: PlaceholderProps) {
  const { t } = useTranslation();
  const keepWords = useUnsavedTextToast();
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
  /** Opens the editor after its code has loaded, if the button still has the focus. */
  async function openIfStill(button: Element) {
    await NoteComposer.preload();
    if (button === document.activeElement) onOpen?.();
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
        className="vl-quick-note__placeholder vl-reach"
        disabled={busy}
        onPointerEnter={() => void NoteComposer.preload()}
        onClick={({ clientY }) => openWithKeyboard(clientY, () => onOpen?.(), keepWords)}
        // React only to focus by keyboard. A press also focuses the button, but its click already opens the editor.
        onFocus={({ target }) => target.matches(':focus-visible') && void openIfStill(target)}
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
  ({ onRetry, failure, owner, busy, placeholder }) =>
    failure === undefined ? (
      <Placeholder owner={owner} busy={busy} placeholder={placeholder} loading />
    ) : (
      <LoadFailedView variant="inline" cause={failure} onRetry={onRetry} />
    ),
);

/** Shows the editor when the user wants to write, or has an unsaved draft. */
function NewNote(note: NewNoteProps) {
  const { owner } = note;
  const [state, setState] = useState<'folded' | 'open' | 'asked'>(() =>
    hasNoteDraft(owner) ? 'open' : 'folded',
  );
  // Load the editor in advance, because users also write notes without a network.
  useEffect(() => preloadWhenIdle(NoteComposer.preload), []);
  const isFolded = state === 'folded';
  // The open composer receives unsaved notes itself. With a layout effect, one of the two is always ready.
  useLayoutEffect(() => {
    if (!isFolded) return undefined;
    return receiveUnsavedNotes((unsaved) => {
      writeNoteDraft(owner, unsaved);
      setState('open');
    });
  }, [isFolded, owner]);
  return !isFolded ? (
    <NoteComposer {...note} autoFocus={state === 'asked'} onFold={() => setState('folded')} />
  ) : (
    <Placeholder
      owner={owner}
      busy={note.busy}
      placeholder={note.placeholder}
      onOpen={() => setState('asked')}
    />
  );
}

/** Renders the composer for short notes. It is disabled while an earlier note with files is still being saved. */
export function QuickNoteEntry(note: Omit<NewNoteProps, 'busy'>) {
  const [earlier, setEarlier] = useState(() => pendingNote(note.owner));
  useEffect(() => {
    const end = () => setEarlier(undefined);
    earlier?.then(end, end);
  }, [earlier]);
  return <NewNote key={earlier ? 'saving' : 'new'} {...note} busy={earlier !== undefined} />;
}
