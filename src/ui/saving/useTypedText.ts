import { type FocusEvent, type FormEvent, useCallback, useRef, useState } from 'react';

type TextField = HTMLInputElement | HTMLTextAreaElement;

const isTextField = (element: unknown): element is TextField =>
  element instanceof HTMLTextAreaElement ||
  (element instanceof HTMLInputElement && ['text', 'url', 'email', 'tel'].includes(element.type));

/** Returns the text that the user has typed into the fields of a form, without passwords. */
export function useTypedText() {
  const [text, setText] = useState('');
  /** The original text of each field that has had the focus. */
  const before = useRef(new Map<TextField, string>());
  const update = useCallback(() => {
    const typed = [...before.current].filter(([field, original]) => field.value !== original);
    setText(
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
      update();
    },
    [update],
  );
  return {
    text,
    /** Treats the current text as saved, in one form or in all of them. */
    forget,
    handlers: {
      onFocus({ target }: FocusEvent) {
        if (isTextField(target) && !before.current.has(target))
          before.current.set(target, target.value);
      },
      onInput({ target }: FormEvent) {
        if (isTextField(target)) update();
      },
    },
  };
}
