import { isTextInput } from './isTextInput.ts';

/** The text fields in which the user has typed since the page was loaded. */
const fields = new Set<HTMLElement>();

globalThis.document?.addEventListener(
  'input',
  ({ target }) => {
    if (target instanceof Element && isTextInput(target)) fields.add(target);
  },
  { capture: true },
);

/** Whether a field on the page still contains text that the user has typed, saved or not. */
export function hasTypedWords(): boolean {
  for (const field of fields) if (!field.isConnected) fields.delete(field);
  return [...fields].some((field) => {
    const text = 'value' in field ? String(field.value) : field.textContent;
    return text.trim() !== '';
  });
}
