import type { ChangeEvent, CompositionEvent } from 'react';

/**
 * Returns event handlers for a field that cleans its text during typing. The caret keeps its place, and text from an
 * input method is cleaned only after the composition has ended.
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
