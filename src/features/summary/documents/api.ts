/*
 * Gives `lazyApi` a dynamic import, so nothing here loads `calls.ts` statically.
 */
import { lazyApi } from '#transport/calls/lazyApi.ts';

export const summaryDocumentsApi = lazyApi(() => import('./calls.ts'));
