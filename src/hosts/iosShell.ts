import { getMobilePlatform } from '#hosts/mobile.ts';

/** Whether this page runs in the iOS shell. iOS stops the microphone, databases and timers of hidden pages. */
export const isIosShell = (): boolean => getMobilePlatform() === 'ios';
