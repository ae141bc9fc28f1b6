/*
 * Exposes the request functions of calls.ts through a dynamic import.
 */
import { lazyApi } from '#transport/calls/lazyApi.ts';

export const referralApi = lazyApi(() => import('./calls.ts'));
