/*
 * Imports the assistant's request functions and their schemas on demand.
 */
import { lazyApi } from '#transport/calls/lazyApi.ts';

export const assistantApi = lazyApi(() => import('./calls.ts'));
