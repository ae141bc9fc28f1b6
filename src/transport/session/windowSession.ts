import { storedText } from '#base/stored.ts';

/** The id of the user who used the device last, if this user's session ends with their windows. */
export const windowUser = storedText('vorlane.guest');

/** The channel on which open windows pass their session to new windows of the same user. */
export const windowSessionChannel = 'vorlane.guest';
