/*
 * Passes a dynamic import to `lazyApi`, so callers have no static dependency on `./calls.ts`.
 */
import { lazyApi } from '#transport/calls/lazyApi.ts';

export const summaryCapabilitiesApi = lazyApi(() => import('./calls.ts'));
