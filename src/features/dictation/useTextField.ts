import type { RefObject } from 'react';
import { flushSync } from 'react-dom';
import { useLatest } from '#ui/environment/useLatest.ts';
import type { FieldState } from './fieldState.ts';

export interface TextFieldTarget {
  value: string;
  /** Receives the new text, and the position of the caret if known. */
  onChange: (value: string, caret?: number) => void;
  /** Field whose caret and selection are used. Without a field, the dictated text is added at the end. */
  inputRef?: RefObject<HTMLTextAreaElement | HTMLInputElement | null>;
}

/** Returns functions that read and write a text field at any time, even between two renders. */
export function useTextField(target: TextFieldTarget) {
  const latest = useLatest(target);
  const element = () => latest.current.inputRef?.current;
  const isFocused = () => element() === document.activeElement;

  return {
    isFocused,
    read(): FieldState {
      const field = element();
      const value = field?.value ?? latest.current.value;
      const end = field?.selectionEnd ?? value.length;
      return { value, start: field?.selectionStart ?? end, end };
    },
    /** Renders the new text at once. Otherwise the next text from the service would be compared with the old value. */
    write(value: string, caret?: number): void {
      flushSync(() => latest.current.onChange(value, caret));
      if (caret !== undefined && isFocused()) element()?.setSelectionRange(caret, caret);
    },
  };
}

export type TextField = ReturnType<typeof useTextField>;
