/*
 * Makes the calls for people available through a dynamic import.
 */
import { lazyApi } from '#transport/calls/lazyApi.ts';

export const peopleApi = lazyApi(() => import('./calls.ts'));
