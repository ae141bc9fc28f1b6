const typedInputs = ['text', 'search', 'email', 'url', 'tel', 'password', 'number'];

/** Whether letters that are typed now would become text in an element: no check box, and no text that is only read. */
export function isTextInput(element: Element | null): element is HTMLElement {
  if (!(element instanceof HTMLElement)) return false;
  if (element.isContentEditable) return true;
  if (element instanceof HTMLTextAreaElement) return !element.disabled && !element.readOnly;
  if (!(element instanceof HTMLInputElement)) return false;
  return !element.disabled && !element.readOnly && typedInputs.includes(element.type);
}
