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

const pause = 300;
const nothing: NoteDraft = { title: '', markdown: '' };

/** A note that is being written. It is kept until it is saved, also when the user goes elsewhere. */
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
    /** The text has changed. It is read after a pause, for that takes a while. */
    noteText(read: () => string) {
      clearTimeout(unread.current?.timer);
      // At once: whoever leaves before React would have got to it has written this, too.
      const timer = setTimeout(() => flushSync(() => change({ markdown: takeUnread() })), pause);
      unread.current = { timer, read };
    },
    /** The note has been saved, and a new one begins. */
    clear() {
      clearTimeout(unread.current?.timer);
      unread.current = undefined;
      setDraft(nothing);
      setFiles([]);
    },
  };
}
