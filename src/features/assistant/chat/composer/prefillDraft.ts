import type { ChatWorkspace, DocumentReference } from '../workspace.ts';
import { useChatStore } from '../chatStore.ts';
import { draftOf } from '../drafts.ts';
import { activeThread } from '../threads/threadLists.ts';
import { besideDraft } from './besideDraft.ts';
import { setDraft, writeOn } from './draftField.ts';
import { changeTurnInput } from './activeTurnInput.ts';

/** Begins a message for the user, who completes it. */
export function prefillDraft(
  { field }: ChatWorkspace,
  text: string,
  document?: DocumentReference,
): void {
  if (document) changeTurnInput({ document });
  const written = draftOf(activeThread(useChatStore.getState()));
  setDraft(besideDraft(text, written, document !== undefined));
  writeOn(field.current);
}
