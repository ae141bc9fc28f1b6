/*
 * Offers the folder calls while importing `calls.ts` dynamically.
 */
import { lazyApi } from '#transport/calls/lazyApi.ts';

export const knowledgeFoldersApi = lazyApi(() => import('./calls.ts'));
