import { actingToken } from './storedImpersonation.ts';
import { accessTokenUserId } from './tokens.ts';

/**
 * Whose data this page shows, and keeps on the device: the user as whom an administrator acts, else whoever is signed in.
 */
export const currentUserId = (): number | undefined => accessTokenUserId(actingToken());
