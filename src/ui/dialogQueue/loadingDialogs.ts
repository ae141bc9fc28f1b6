/** The opened dialogs and menus whose code is still loading. */
export const loadingDialogs = new Set<object>();
