import { singleFlight } from '#base/singleFlight.ts';

/** The newest change of each summary that is under way. */
const changes = new Map<string, Promise<unknown>>();

/** The editors that are open, each by its summary, and how they are finished. */
const editors = new Map<string, () => Promise<boolean>>();

/** One writer at a time for each summary: a change begins when the one before it has ended. */
export function inDocumentTurn<Result>(
  documentId: string,
  change: () => Promise<Result>,
): Promise<Result> {
  const before = changes.get(documentId);
  const mine = before ? before.then(change, change) : change();
  const forget = () => {
    if (changes.get(documentId) === mine) changes.delete(documentId);
  };
  changes.set(documentId, mine);
  mine.then(forget, forget);
  return mine;
}

/**
 * An open editor tells how it is finished, for whoever else wants to change the summary. `finish` saves what was typed
 * and says whether that went well. Gives the end of the holding.
 */
export function holdDocument(documentId: string, finish: () => Promise<boolean>): () => void {
  editors.set(documentId, finish);
  return () => {
    if (editors.get(documentId) === finish) editors.delete(documentId);
  };
}

/** Has the open editor of a summary save and close. False when it could not save. */
export const finishDocumentEditing = singleFlight(
  async (documentId: string): Promise<boolean> => (await editors.get(documentId)?.()) ?? true,
  String,
);
