import type { DocumentReference } from '../threads/nextQuestion.ts';
import type { ChatWorkspace } from '../workspace.ts';
import { besideDraft } from './besideDraft.ts';
import { setDraft, writeOn } from './draftField.ts';
import { changeNextQuestion, nextQuestion } from './shownQuestion.ts';

/** Puts the beginning of a message into the text field, for the user to complete. */
export function prefillDraft(
  { field }: ChatWorkspace,
  text: string,
  document?: DocumentReference,
): void {
  if (document) changeNextQuestion({ document });
  setDraft(besideDraft(text, nextQuestion().text, document !== undefined));
  writeOn(field.current);
}
