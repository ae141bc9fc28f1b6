import { createSerialQueue } from '#base/createSerialQueue.ts';
import { singleFlight } from '#base/singleFlight.ts';
import { t } from '#i18n/texts.ts';

const changes = createSerialQueue();

/** The editors that are open, each by its document, and how they are finished. */
const editors = new Map<string, () => Promise<boolean>>();

/** One writer at a time for each document: a change begins when the one before it has ended. */
export const withDocumentLock = <Result>(
  documentId: string,
  change: () => Promise<Result>,
): Promise<Result> => changes.inTurn(change, documentId);

/**
 * Registers the open editor of a document, for others that want to read or change the document. `finish` saves what was
 * typed and closes the editor. If it cannot save, it returns `false` or fails with a reason for the user. Returns the
 * function that ends the registration.
 */
export function holdDocument(documentId: string, finish: () => Promise<boolean>): () => void {
  editors.set(documentId, finish);
  return () => {
    if (editors.get(documentId) === finish) editors.delete(documentId);
  };
}

/** Whether an editor of the document is open. */
export const isDocumentHeld = (documentId: string): boolean => editors.has(documentId);

/** Has the open editor of a document save and close. Fails with a reason for the user if it could not save. */
export const finishDocumentEditing = singleFlight(async (documentId: string): Promise<void> => {
  const isFinished = await editors.get(documentId)?.();
  if (isFinished === false) throw new Error(t('common.saveFailed'));
}, String);
