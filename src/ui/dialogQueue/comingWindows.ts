/** What closes each window that is wanted and still loading. */
export const comingWindows = new Set<() => void>();
