import { create } from 'zustand';

/** Whether the application's frame surrounds the page. If so, toasts appear in the lower right corner. */
export const useFrameMounted = create(() => false);

/** Called when the frame is mounted or unmounted. */
export const setFrameMounted = (mounted: boolean): void => useFrameMounted.setState(mounted, true);
