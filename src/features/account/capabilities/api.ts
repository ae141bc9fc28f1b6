import { lazyApi } from '#transport/calls/lazyApi.ts';

/** What the assistant offers to the signed-in user. */
export const capabilitiesApi = lazyApi(() => import('./calls.ts'));
