import { useEffect, useEffectEvent, useRef, useState } from 'react';
import {
  type NoteDraft,
  noteDraftAttachments,
  readNoteDraft,
  setNoteDraftAttachments,
  writeNoteDraft,
} from './noteDrafts.ts';

const pauseMs = 300;
const nothing: NoteDraft = { title: '', markdown: '', folder: undefined };

/** Returns the draft of a user's note, and stores each change until the note has been saved. `owner` is the user's id. */
export function useNoteDraft(owner: string) {
  const [draft, setDraft] = useState(() => readNoteDraft(owner) ?? nothing);
  const [files, setFiles] = useState(() => noteDraftAttachments(owner));
  /** The newest draft. The state `draft` changes only with the next render. */
  const newest = useRef(draft);
  /** The changed text, which is read after a pause. */
  const unread = useRef<{ timer: ReturnType<typeof setTimeout>; read: () => string }>(undefined);

  // Each visit has its own copy on the device, so store a restored draft again.
  useEffect(() => writeNoteDraft(owner, newest.current), [owner]);
  useEffect(() => setNoteDraftAttachments(owner, files), [owner, files]);

  function change(part: Partial<NoteDraft>): void {
    newest.current = { ...newest.current, ...part };
    setDraft(newest.current);
    writeNoteDraft(owner, newest.current);
  }
  function forgetUnread(): void {
    clearTimeout(unread.current?.timer);
    unread.current = undefined;
  }
  function readText(): void {
    const markdown = unread.current?.read();
    forgetUnread();
    if (markdown !== undefined) change({ markdown });
  }
  const readBeforeLeaving = useEffectEvent(readText);
  useEffect(() => {
    const listener = () => readBeforeLeaving();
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
      forgetUnread();
      unread.current = { timer: setTimeout(readText, pauseMs), read };
    },
    /** Deletes the draft after the note has been saved. */
    clear() {
      forgetUnread();
      change(nothing);
      setFiles([]);
    },
  };
}
