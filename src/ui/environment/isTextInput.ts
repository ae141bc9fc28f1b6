const typedInputs = ['text', 'search', 'email', 'url', 'tel', 'password', 'number'];

/** Whether the user can type text into the element. False for check boxes and read-only fields. */
export function isTextInput(element: Element | null): element is HTMLElement {
  if (!(element instanceof HTMLElement)) return false;
  if (element.isContentEditable) return true;
  if (element instanceof HTMLTextAreaElement) return !element.disabled && !element.readOnly;
  if (!(element instanceof HTMLInputElement)) return false;
  return !element.disabled && !element.readOnly && typedInputs.includes(element.type);
}
