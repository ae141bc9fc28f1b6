import type { ChangeEvent, CompositionEvent } from 'react';

/**
 * For a field that keeps a cleaned form of what is typed: the caret stays where it was, and an input method finishes its
 * word first.
 */
export function cleanTyping(clean: (typed: string) => string, onChange: (value: string) => void) {
  const take = (field: HTMLInputElement) => {
    const value = clean(field.value);
    if (value !== field.value) {
      const caret = clean(field.value.slice(0, field.selectionStart ?? undefined)).length;
      field.value = value;
      field.setSelectionRange(caret, caret);
    }
    onChange(value);
  };
  return {
    onChange(event: ChangeEvent<HTMLInputElement>) {
      if ((event.nativeEvent as InputEvent).isComposing) onChange(event.target.value);
      else take(event.target);
    },
    onCompositionEnd: (event: CompositionEvent<HTMLInputElement>) => take(event.currentTarget),
  };
}
