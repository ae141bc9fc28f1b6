import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { useKeptFiles } from '#ui/saving/useKeptFiles.ts';
import {
  type NoteDraft,
  noteDraftAttachments,
  noteFiles,
  readNoteDraft,
  setNoteDraftAttachments,
  writeNoteDraft,
} from './noteDrafts.ts';

const pauseMs = 300;
const nothing: NoteDraft = { title: '', markdown: '' };

/** Returns the draft of a note, and stores each change until the note has been saved. */
export function useNoteDraft(owner: string) {
  const [draft, setDraft] = useState(() => readNoteDraft(owner) ?? nothing);
  const [files, setFiles] = useState(() => noteDraftAttachments(owner));
  const unread = useRef<{ timer: ReturnType<typeof setTimeout>; read: () => string }>(undefined);
  const change = (part: Partial<NoteDraft>) => setDraft((before) => ({ ...before, ...part }));

  useEffect(() => writeNoteDraft(owner, draft), [owner, draft]);
  useEffect(() => setNoteDraftAttachments(owner, files), [owner, files]);
  useKeptFiles(noteFiles, files, setFiles);

  function takeUnread(): string | undefined {
    const text = unread.current;
    unread.current = undefined;
    clearTimeout(text?.timer);
    return text?.read();
  }
  const keepUnread = useEffectEvent(() => {
    const markdown = takeUnread();
    if (markdown !== undefined) writeNoteDraft(owner, { ...draft, markdown });
  });
  useEffect(() => {
    const listener = () => keepUnread();
    window.addEventListener('pagehide', listener);
    return () => {
      window.removeEventListener('pagehide', listener);
      listener();
    };
  }, []);

  return {
    ...draft,
    files,
    change,
    setFiles,
    /** Stores a changed text after a short pause, because reading a long text is slow. */
    handleTextChange(read: () => string) {
      clearTimeout(unread.current?.timer);
      // Render at once, so that the draft is stored even if the user leaves the page now.
      const timer = setTimeout(() => flushSync(() => change({ markdown: takeUnread() })), pauseMs);
      unread.current = { timer, read };
    },
    /** Deletes the draft after the note has been saved. */
    clear() {
      clearTimeout(unread.current?.timer);
      unread.current = undefined;
      setDraft(nothing);
      setFiles([]);
    },
  };
}
