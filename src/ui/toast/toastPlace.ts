import { create } from 'zustand';

/** Whether the application's frame surrounds the page. If so, toasts appear in the lower right corner. */
export const useFrameMounted = create(() => false);

export const setFrameMounted = (mounted: boolean): void => useFrameMounted.setState(mounted, true);
