/*
 * Loads calls.ts through a dynamic import instead of a static one.
 */
import { lazyApi } from '#transport/calls/lazyApi.ts';

export const announcementsApi = lazyApi(() => import('./calls.ts'));
