/** Answers whether an item may go away, and may ask the user before it does. */
type CloseGuard = () => boolean;

const guards = new Map<string, CloseGuard>();

/** Lets a view with unsaved work hold its review item. Returns the unsubscribe. */
export function registerReviewCloseGuard(id: string, guard: CloseGuard): () => void {
  guards.set(id, guard);
  return () => {
    if (guards.get(id) === guard) guards.delete(id);
  };
}

export const hasReviewCloseGuard = (id: string): boolean => guards.has(id);

/** Asks the guards in this order, up to the first that refuses. */
export const canCloseReviewItems = (ids: string[]): boolean =>
  ids.every((id) => guards.get(id)?.() ?? true);
