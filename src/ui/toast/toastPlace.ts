import { create } from 'zustand';

/** Whether the application frame surrounds the page: toasts then keep to its lower right corner. */
export const useFrameMounted = create(() => false);

/** Called by the frame when it comes and goes. */
export const setFrameMounted = (mounted: boolean): void => useFrameMounted.setState(mounted, true);
