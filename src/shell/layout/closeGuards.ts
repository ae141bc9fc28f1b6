/** Returns whether an item of the review pane may be closed. The guard may ask the user first. */
type CloseGuard = () => boolean;

const guards = new Map<string, CloseGuard>();

/**
 * Lets a view with unsaved work prevent its review item from being closed. Returns a function that removes the guard.
 */
export function registerReviewCloseGuard(id: string, guard: CloseGuard): () => void {
  guards.set(id, guard);
  return () => {
    if (guards.get(id) === guard) guards.delete(id);
  };
}

export const hasReviewCloseGuard = (id: string): boolean => guards.has(id);

/** Calls the guards in the given order, and stops at the first one that refuses. */
export const canCloseReviewItems = (ids: string[]): boolean =>
  ids.every((id) => guards.get(id)?.() ?? true);
