import { useRef, useState } from 'react';
import { normalizeName } from '#base/normalizeName.ts';
import { useUnsubmitted } from '#ui/saving/useUnsubmitted.ts';
import type { ProfileChatArtifact } from '../chat/records.ts';

/** What the user changes in a file, until it is saved. */
export function useArtifactDraft(artifact?: ProfileChatArtifact) {
  const [editing, setEditing] = useState(false);
  /** The revision that is being changed. A newer one may be loaded meanwhile. */
  const [base, setBase] = useState<number>();
  const [text, setText] = useState<string>();
  const [title, setTitle] = useState<string>();
  /** Typed before a newer revision was loaded that somebody else had saved. */
  const [setAside, setSetAside] = useState<string>();
  /** The editor holds the text, and gives it when asked: writing it down at every key would hold up the typing. */
  const editor = useRef<() => string>(undefined);
  const [typed, setTyped] = useState(false);

  const name = normalizeName(title ?? '');
  const newTitle = name && name !== artifact?.title ? name : undefined;
  const changed = text !== undefined || typed || newTitle !== undefined;
  const unsaved = changed || setAside !== undefined;
  const readWords = () =>
    [editor.current?.() ?? text, setAside].filter(Boolean).join('\n\n') || (title ?? '');
  const { onDevice, settle, follow } = useUnsubmitted({
    place: { kind: 'file' },
    isChanged: unsaved,
    save: async () => 'conflict',
    readValue: readWords,
  });

  const currentText = () => (typed ? editor.current?.() : undefined) ?? text;
  const leaveEditor = () => {
    editor.current = undefined;
    setTyped(false);
    setEditing(false);
  };
  /** What was set aside stays. */
  const end = () => {
    leaveEditor();
    setText(undefined);
    setTitle(undefined);
  };
  const edit = () => {
    if (!changed) setBase(artifact?.revision);
    settle(false);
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
    /** Shows the text as it would be saved. */
    preview() {
      setText(currentText());
      leaveEditor();
    },
    changeText: setText,
    changeTitle: setTitle,
    bindEditor: (read?: () => string) => void (editor.current = read),
    markTyped() {
      setTyped(true);
      onDevice.note(readWords);
    },
    /** Whoever leaves the page while it saves is offered the words only if that fails. */
    follow: (saved: Promise<boolean>) => (setAside === undefined ? follow(saved) : saved),
    /** Nobody needs the words any more, whether or not the editor is still there. */
    forgetWords() {
      settle(true);
      onDevice.remove();
    },
    end,
    drop() {
      end();
      setSetAside(undefined);
    },
    /** Makes room for the newest revision without losing what was typed. */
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
