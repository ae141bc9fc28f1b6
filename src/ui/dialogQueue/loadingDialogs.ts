/** What closes each window that is wanted and still loading. */
export const loadingDialogs = new Set<() => void>();
