import { changeNextQuestion } from './shownQuestion.ts';

const highest = 120;

/** As high as its text, up to a limit. */
export function resizeDraftInput(field: HTMLTextAreaElement, keepCaretVisible = false): void {
  field.style.height = 'auto';
  field.style.height = `${Math.min(field.scrollHeight, highest)}px`;
  if (keepCaretVisible) field.scrollTop = field.scrollHeight;
}

const isWithinCharacter = (text: string, place: number): boolean =>
  /[\uDC00-\uDFFF]/.test(text[place] ?? '');

/** What differs between two texts, in whole characters: from where, how much at the end is the same. */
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

/** Brings the field to a text as its user would, who can take that back with the keys for it. */
export function showDraft(field: HTMLTextAreaElement, draft: string): void {
  const { value, ownerDocument: page } = field;
  if (value === draft) return;
  if (field === page.activeElement) {
    const { start, kept } = differenceOf(value, draft);
    const words = draft.slice(start, draft.length - kept);
    field.setSelectionRange(start, value.length - kept);
    page.execCommand(words ? 'insertText' : 'delete', false, words);
  }
  if (field.value !== draft) field.value = draft;
}

/** Changes what the user is writing in the thread that is shown. */
export const setDraft = (text: string): void => changeNextQuestion({ text });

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
