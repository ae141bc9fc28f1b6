import { getMobilePlatform } from '#hosts/mobile.ts';

/**
 * Whether this page runs in the iOS shell, where the microphone, databases and timers stop while the page is hidden.
 */
export const isIosShell = (): boolean => getMobilePlatform() === 'ios';
