import { getMobilePlatform } from '#hosts/mobile.ts';

/** iOS takes microphone, databases and timers away from pages that cannot be seen. */
export const isIosShell = (): boolean => getMobilePlatform() === 'ios';
