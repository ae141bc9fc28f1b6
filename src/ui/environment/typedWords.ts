import { isTextInput } from './isTextInput.ts';

/** The fields into which somebody has typed since the page was loaded. */
const fields = new Set<HTMLElement>();

globalThis.document?.addEventListener(
  'input',
  ({ target }) => {
    if (target instanceof Element && isTextInput(target)) fields.add(target);
  },
  { capture: true },
);

/** Whether something that was typed still stands on the page, saved or not. */
export function hasTypedWords(): boolean {
  for (const field of fields) if (!field.isConnected) fields.delete(field);
  return [...fields].some((field) => {
    const text = 'value' in field ? String(field.value) : field.textContent;
    return text.trim() !== '';
  });
}
