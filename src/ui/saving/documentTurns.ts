import { createSerialQueue } from '#base/createSerialQueue.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { t } from '#i18n/texts.ts';

const changes = createSerialQueue();

interface OpenEditor {
  documentId: string;
  finish: () => Promise<boolean>;
}

const editors = new Set<OpenEditor>();

/** Runs changes to the same document one after the other. */
export const withDocumentLock = <Result>(
  documentId: string,
  change: () => Promise<Result>,
): Promise<Result> => changes.inTurn(change, documentId);

/**
 * Registers an open editor of a document, so that other code can save and close the editor with `finish`. If the text
 * can't be saved, `finish` returns `false` or throws an error. Returns a function that ends the registration.
 */
export function holdDocument(documentId: string, finish: () => Promise<boolean>): () => void {
  const editor = { documentId, finish: singleFlight(finish) };
  editors.add(editor);
  return () => void editors.delete(editor);
}

/**
 * Saves and closes all open editors of a document. Throws an error with a message for the user if a text can't be saved.
 */
export async function finishDocumentEditing(documentId: string): Promise<void> {
  const open = [...editors].filter((editor) => editor.documentId === documentId);
  const areFinished = await Promise.all(open.map(({ finish }) => finish()));
  if (areFinished.includes(false)) throw new Error(t('ui2.summaryEdit.notSaved'));
}
