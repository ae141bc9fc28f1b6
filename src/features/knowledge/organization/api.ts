/*
 * Loads the calls by dynamic import, apart from their importers.
 */
import { lazyApi } from '#transport/calls/lazyApi.ts';

export const knowledgeApi = lazyApi(() => import('./calls.ts'));
