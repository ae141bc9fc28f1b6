import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Loads a moment with all its parts. Use `momentsApi` instead, which includes this call. */
export const momentReadingApi = lazyApi(() => import('./readingCalls.ts'));
