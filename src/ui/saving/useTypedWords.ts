import { type FocusEvent, type FormEvent, useCallback, useRef, useState } from 'react';

type TextField = HTMLInputElement | HTMLTextAreaElement;

const isTextField = (element: unknown): element is TextField =>
  element instanceof HTMLTextAreaElement ||
  (element instanceof HTMLInputElement && ['text', 'url', 'email', 'tel'].includes(element.type));

/** What the user has typed so far into the fields of a form, whichever they are; no passwords. */
export function useTypedWords() {
  const [words, setWords] = useState('');
  /** The fields that the user has been in, with the text that stood there. */
  const before = useRef(new Map<TextField, string>());
  const tell = useCallback(() => {
    const typed = [...before.current].filter(([field, text]) => field.value !== text);
    setWords(
      typed
        .map(([field]) => field.value.trim())
        .filter(Boolean)
        .join('\n'),
    );
  }, []);
  const forget = useCallback(
    (form?: HTMLFormElement) => {
      if (!form) before.current.clear();
      for (const field of before.current.keys())
        if (form?.contains(field)) before.current.set(field, field.value);
      tell();
    },
    [tell],
  );
  return {
    words,
    /** The words are where they belong: those of one form, or all. */
    forget,
    handlers: {
      onFocus({ target }: FocusEvent) {
        if (isTextField(target) && !before.current.has(target))
          before.current.set(target, target.value);
      },
      onInput({ target }: FormEvent) {
        if (isTextField(target)) tell();
      },
    },
  };
}
