import { useRef, useState } from 'react';
import { normalizeName } from '#base/normalizeName.ts';
import { useUnsubmitted } from '#ui/saving/useUnsubmitted.ts';
import type { ProfileChatArtifact } from '../chat/records.ts';

/** Manages the user's unsaved changes to a file. */
export function useArtifactDraft(artifact?: ProfileChatArtifact) {
  const [editing, setEditing] = useState(false);
  /** The revision that the user is editing. It may be older than the newest one. */
  const [base, setBase] = useState<number>();
  const [text, setText] = useState<string>();
  const [title, setTitle] = useState<string>();
  /** The user's unsaved text from before a conflict. It is kept while the newest revision is shown. */
  const [setAside, setSetAside] = useState<string>();
  /**
   * Reads the text from the Markdown editor. The text is read only when needed, because reading it at every key press
   * would slow down typing.
   */
  const editor = useRef<() => string>(undefined);
  const [typed, setTyped] = useState(false);

  const name = normalizeName(title ?? '');
  const newTitle = name && name !== artifact?.title ? name : undefined;
  const changed = text !== undefined || typed || newTitle !== undefined;
  const unsaved = changed || setAside !== undefined;
  const readWords = () =>
    [editor.current?.() ?? text, setAside].filter(Boolean).join('\n\n') || (title ?? '');
  const { follow, forget, keep } = useUnsubmitted({
    place: { kind: 'file' },
    isChanged: unsaved,
    readValue: readWords,
  });

  const currentText = () => (typed ? editor.current?.() : undefined) ?? text;
  const leaveEditor = () => {
    editor.current = undefined;
    setTyped(false);
    setEditing(false);
  };
  /** Ends editing and discards the changes, but keeps the text in `setAside`. */
  const end = () => {
    leaveEditor();
    setText(undefined);
    setTitle(undefined);
  };
  const edit = () => {
    if (!changed) setBase(artifact?.revision);
    keep();
    setEditing(true);
  };
  return {
    editing,
    base,
    text,
    title: title ?? artifact?.title ?? '',
    newTitle,
    changed,
    unsaved,
    setAside,
    currentText,
    edit,
    /** Closes the editor, and shows the text as it would be saved. */
    preview() {
      setText(currentText());
      leaveEditor();
    },
    changeText: setText,
    changeTitle: setTitle,
    bindEditor: (read?: () => string) => void (editor.current = read),
    markTyped() {
      setTyped(true);
      keep();
    },
    /** Watches a running save. If the user leaves the page, the unsaved text is offered again only if saving fails. */
    follow: (saved: Promise<boolean>) => (setAside === undefined ? follow(saved) : saved),
    /** Discards the unsaved text. If the user leaves the page, the text isn't offered again. */
    forgetWords: forget,
    end,
    drop() {
      end();
      setSetAside(undefined);
    },
    /** Ends editing and keeps the typed text in `setAside`, so that the newest revision can be shown. */
    putAside() {
      const mine = [currentText(), setAside].filter(Boolean).join('\n\n');
      end();
      setSetAside(mine || undefined);
    },
    takeUp() {
      setText(setAside);
      setSetAside(undefined);
      edit();
    },
  };
}

export type ArtifactDraft = ReturnType<typeof useArtifactDraft>;
