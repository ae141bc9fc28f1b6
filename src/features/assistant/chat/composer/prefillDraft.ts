import type { DocumentReference } from '../threads/nextQuestion.ts';
import type { ChatWorkspace } from '../workspace.ts';
import { besideDraft } from './besideDraft.ts';
import { setDraft, writeOn } from './draftField.ts';
import { changeNextQuestion, nextQuestion } from './shownQuestion.ts';

/** Begins a message for the user, who completes it. */
export function prefillDraft(
  { field }: ChatWorkspace,
  text: string,
  document?: DocumentReference,
): void {
  if (document) changeNextQuestion({ document });
  setDraft(besideDraft(text, nextQuestion().text, document !== undefined));
  writeOn(field.current);
}
