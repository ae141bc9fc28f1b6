import { useDraftStore } from '../drafts.ts';
import { useChatStore } from '../chatStore.ts';
import { activeThread } from '../threads/threadLists.ts';

const highest = 120;

/** As high as its text, up to a limit. */
export function resizeDraftInput(field: HTMLTextAreaElement, keepCaretVisible = false): void {
  field.style.height = 'auto';
  field.style.height = `${Math.min(field.scrollHeight, highest)}px`;
  if (keepCaretVisible) field.scrollTop = field.scrollHeight;
}

/** Changes what the user is writing in the thread that is shown. */
export const setDraft = (text: string): void =>
  useDraftStore.getState().setDraft(activeThread(useChatStore.getState()), text);

/** Lets the user go on writing at a place, once the field shows the new text. */
export function writeOn(field: HTMLTextAreaElement | null, caret = Infinity): void {
  requestAnimationFrame(() => {
    if (!field) return;
    const place = Math.min(caret, field.value.length);
    field.inputMode = 'text';
    field.focus();
    field.setSelectionRange(place, place);
    resizeDraftInput(field, place === field.value.length);
  });
}
