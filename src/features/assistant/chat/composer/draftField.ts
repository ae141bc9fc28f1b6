import { changeShownDraft } from './shownDraft.ts';

const highest = 120;

/** Makes the field as high as its text, up to a limit. */
export function resizeDraftInput(field: HTMLTextAreaElement, keepCaretVisible = false): void {
  field.style.height = 'auto';
  field.style.height = `${Math.min(field.scrollHeight, highest)}px`;
  if (keepCaretVisible) field.scrollTop = field.scrollHeight;
}

const isWithinCharacter = (text: string, offset: number): boolean =>
  /[\uDC00-\uDFFF]/.test(text[offset] ?? '');

/**
 * Returns the index at which two texts begin to differ, and how many characters at their ends are the same. Never
 * splits a surrogate pair.
 */
function differenceOf(before: string, after: string): { start: number; kept: number } {
  const most = Math.min(before.length, after.length);
  let start = 0;
  while (start < most && before[start] === after[start]) start += 1;
  if (isWithinCharacter(before, start) || isWithinCharacter(after, start)) start -= 1;
  let kept = 0;
  while (kept < most - start && before.at(-1 - kept) === after.at(-1 - kept)) kept += 1;
  if (isWithinCharacter(before, before.length - kept)) kept -= 1;
  return { start, kept };
}

/**
 * Shows a text in the field. If the field has the focus, the user can undo the change, and the caret stays in the words
 * that are being typed.
 */
export function showDraft(field: HTMLTextAreaElement, draft: string): void {
  const { value, selectionEnd, ownerDocument: page } = field;
  if (value === draft) return;
  if (field === page.activeElement) {
    const { start, kept } = differenceOf(value, draft);
    const words = draft.slice(start, draft.length - kept);
    field.setSelectionRange(start, value.length - kept);
    page.execCommand(words ? 'insertText' : 'delete', false, words);
    const afterCaret = value.length - selectionEnd;
    const caret = draft.length - afterCaret;
    if (afterCaret <= kept) field.setSelectionRange(caret, caret);
  }
  if (field.value !== draft) field.value = draft;
}

/** Sets the draft of the thread that is shown. */
export const setDraft = (text: string): void => changeShownDraft({ text });

/** Focuses the field and sets the caret in the next frame, when the field shows its new text. */
export function writeOn(field: HTMLTextAreaElement | null, caret = Infinity): void {
  requestAnimationFrame(() => {
    if (!field) return;
    const offset = Math.min(caret, field.value.length);
    field.inputMode = 'text';
    field.focus();
    field.setSelectionRange(offset, offset);
    resizeDraftInput(field, offset === field.value.length);
  });
}
