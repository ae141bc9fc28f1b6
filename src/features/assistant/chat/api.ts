import { lazyApi } from '#transport/calls/lazyApi.ts';

/** What surrounds the turns with the assistant. */
export const chatApi = lazyApi(() => import('./calls.ts'));

export const chatTurnsApi = lazyApi(() => import('./turns.ts'));

/** The threads with the assistant. */
export const chatSessionsApi = lazyApi(() => import('./sessionCalls.ts'));
