import { createSerialQueue } from '#base/createSerialQueue.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { t } from '#i18n/texts.ts';

const changes = createSerialQueue();

/**
 * The open editors. The key is the id of the document, and the value is a function that saves and closes the editor.
 */
const editors = new Map<string, () => Promise<boolean>>();

/** Runs changes to the same document one after the other. */
export const withDocumentLock = <Result>(
  documentId: string,
  change: () => Promise<Result>,
): Promise<Result> => changes.inTurn(change, documentId);

/**
 * Registers the open editor of a document, so that other code can save and close the editor with `finish`. If the text
 * can't be saved, `finish` returns `false` or throws an error. Returns a function that ends the registration.
 */
export function holdDocument(documentId: string, finish: () => Promise<boolean>): () => void {
  editors.set(documentId, finish);
  return () => {
    if (editors.get(documentId) === finish) editors.delete(documentId);
  };
}

/** Whether a document is open in an editor. */
export const isDocumentHeld = (documentId: string): boolean => editors.has(documentId);

/**
 * Saves and closes the open editor of a document. Throws an error with a message for the user if the text can't be
 * saved.
 */
export const finishDocumentEditing = singleFlight(async (documentId: string): Promise<void> => {
  const isFinished = await editors.get(documentId)?.();
  if (isFinished === false) throw new Error(t('ui2.summaryEdit.notSaved'));
}, String);
