/** Windows and menus that were opened, and whose code is still loading. */
export const loadingDialogs = new Set<object>();
