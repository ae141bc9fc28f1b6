import { clearNoteDraft } from './noteDrafts.ts';
import type { ComposeSubmission, SubmitCompose } from './submission.ts';

/** What is being saved, by whose it is. It goes on when the user leaves the page. */
const onTheWay = new Map<string, Promise<boolean>>();

/** The note that this user is still saving from an earlier visit. */
export const noteOnTheWay = (owner: string): Promise<boolean> | undefined => onTheWay.get(owner);

/** Saves a note and, once there is a moment, forgets its draft. */
export async function saveNote(
  owner: string,
  submission: ComposeSubmission,
  submit: SubmitCompose,
): Promise<boolean> {
  const saving = submit(submission).then((isSaved) => {
    if (isSaved) clearNoteDraft(owner);
    return isSaved;
  });
  onTheWay.set(owner, saving);
  try {
    return await saving;
  } finally {
    onTheWay.delete(owner);
  }
}
