import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Calls that return which features of the assistant the user can use. */
export const capabilitiesApi = lazyApi(() => import('./calls.ts'));
