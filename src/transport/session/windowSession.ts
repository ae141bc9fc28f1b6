import { storedText } from '#base/stored.ts';

/** Who was at the device last, where their session ends with their windows. */
export const windowUser = storedText('vorlane.guest');

/** Where their windows answer new ones. */
export const windowSessionChannel = 'vorlane.guest';
