import type { ChatWorkspace, DocumentReference } from '../workspace.ts';
import { setDraft, writeOn } from './draftField.ts';

/** Begins a message for the user, who completes it. */
export function prefillDraft(
  { input, field }: ChatWorkspace,
  text: string,
  document?: DocumentReference,
): void {
  if (document) input.setState({ document });
  setDraft(text);
  writeOn(field.current);
}
