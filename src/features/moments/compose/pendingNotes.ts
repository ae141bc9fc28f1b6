import { abortableDelay } from '#base/abortable.ts';
import { createSerialQueue } from '#base/createSerialQueue.ts';
import { onSessionReset, sessionGuard } from '#transport/session/generation.ts';
import { storeDraft } from '#ui/saving/storedDraft.ts';
import type { KeepWords } from '#ui/saving/useUnsavedTextToast.tsx';
import { clearNoteDraft, joinNotes, type NoteDraft, wordsOf } from './noteDrafts.ts';

type Save = () => Promise<boolean>;

let saves = createSerialQueue();
/** All notes that this page has sent, even if they couldn't be saved. */
export let sentNotes: readonly NoteDraft[] = [];
/** Notes that couldn't be saved, and that the user doesn't see yet. */
let unsaved: { note: NoteDraft; deleteDraft: () => void }[] = [];
onSessionReset(() => {
  saves = createSerialQueue();
  sentNotes = [];
  unsaved = [];
});

/** Saves a note after all earlier ones, unless its user has signed out by then. */
function saveInTurn(save: Save): Promise<boolean> {
  const isSameSession = sessionGuard();
  return saves.inTurn(async () => isSameSession() && save());
}

/** Notes with files that are being saved, by user id. Saving continues when the user leaves the page. */
const pending = new Map<string, Promise<boolean>>();

/** Returns the pending save of a note with files that the user has left, or undefined if there is none. */
export const pendingNote = (owner: string): Promise<boolean> | undefined => pending.get(owner);

/** Saves a note with files. The note stays in its field and in its draft until the moment has been created. */
export async function saveNoteWithFiles(owner: string, save: Save): Promise<boolean> {
  const saving = saveInTurn(save).then((isSaved) => {
    if (isSaved) clearNoteDraft(owner);
    return isSaved;
  });
  pending.set(owner, saving);
  try {
    return await saving;
  } finally {
    pending.delete(owner);
  }
}

/** Shows an unsaved note in its field. Undefined if the page has no such field, or if the field is locked. */
let showInField: ((note: NoteDraft) => void) | undefined;

/** Lets a field show notes that couldn't be saved, until the returned function is called. */
export function receiveUnsavedNotes(show: (note: NoteDraft) => void): () => void {
  showInField = show;
  return () => {
    if (showInField === show) showInField = undefined;
  };
}

/** Saves a note that has left its field. If that fails, the note returns to the field, or `offer` shows its text. */
export async function saveNote(note: NoteDraft, save: Save, offer: KeepWords): Promise<void> {
  const isSameSession = sessionGuard();
  sentNotes = [...sentNotes, note];
  const { remove } = storeDraft(wordsOf(note), { kind: 'sentNote', sentAt: Date.now() });
  if (await saveInTurn(save)) return remove();
  if (!isSameSession()) return;
  unsaved.push({ note, deleteDraft: remove });
  // Wait for later notes, so that all unsaved notes return in their order. The delay is for a page that is closing, which
  // aborts its requests: the next page finds out whether the service has the note.
  await saves.inTurn(() => abortableDelay(0));
  returnUnsaved(offer);
}

function returnUnsaved(offer: KeepWords): void {
  const returned = unsaved;
  if (returned.length === 0) return;
  unsaved = [];
  const note = returned.map((each) => each.note).reduce(joinNotes);
  const deleteDraft = () => returned.forEach((each) => each.deleteDraft());
  if (!showInField) return offer(wordsOf(note), deleteDraft);
  showInField(note);
  deleteDraft();
}
