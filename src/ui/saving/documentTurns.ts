import { createSerialQueue } from '#base/createSerialQueue.ts';
import { singleFlight } from '#base/singleFlight.ts';

const changes = createSerialQueue();

/** The editors that are open, each by its document, and how they are finished. */
const editors = new Map<string, () => Promise<boolean>>();

/** One writer at a time for each document: a change begins when the one before it has ended. */
export const withDocumentLock = <Result>(
  documentId: string,
  change: () => Promise<Result>,
): Promise<Result> => changes.inTurn(change, documentId);

/**
 * An open editor tells how it is finished, for whoever else wants to change the document. `finish` saves what was typed
 * and says whether that went well. Returns the function that ends it.
 */
export function holdDocument(documentId: string, finish: () => Promise<boolean>): () => void {
  editors.set(documentId, finish);
  return () => {
    if (editors.get(documentId) === finish) editors.delete(documentId);
  };
}

/** Has the open editor of a document save and close. False when it could not save. */
export const finishDocumentEditing = singleFlight(
  async (documentId: string): Promise<boolean> => (await editors.get(documentId)?.()) ?? true,
  String,
);
