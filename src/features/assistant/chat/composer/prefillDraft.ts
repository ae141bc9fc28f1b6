import type { DocumentReference } from '../drafts/draft.ts';
import type { ChatWorkspace } from '../workspace.ts';
import { besideDraft } from './besideDraft.ts';
import { setDraft, writeOn } from './draftField.ts';
import { changeShownDraft, shownDraft } from './shownDraft.ts';

/** Puts the beginning of a message into the text field, for the user to complete. */
export function prefillDraft(
  { field }: ChatWorkspace,
  text: string,
  document?: DocumentReference,
): void {
  if (document) changeShownDraft({ document });
  setDraft(besideDraft(text, shownDraft().text, document !== undefined));
  writeOn(field.current);
}
