import { clearNoteDraft } from './noteDrafts.ts';
import type { ComposeSubmission, SubmitCompose } from './submission.ts';

/** Notes that are being saved, by user id. Saving continues when the user leaves the page. */
const pending = new Map<string, Promise<boolean>>();

/** Returns the pending save of a note that the user has left, or undefined if there is none. */
export const pendingNote = (owner: string): Promise<boolean> | undefined => pending.get(owner);

/** Saves a note, and deletes its draft once the moment has been created. */
export async function saveNote(
  owner: string,
  submission: ComposeSubmission,
  submit: SubmitCompose,
): Promise<boolean> {
  const saving = submit(submission).then((isSaved) => {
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
