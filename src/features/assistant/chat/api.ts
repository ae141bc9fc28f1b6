import { lazyApi } from '#transport/calls/lazyApi.ts';

/** What surrounds the turns with the assistant. */
export const chatApi = lazyApi(() => import('./calls.ts'));

export const chatTurnsApi = lazyApi(() => import('./turns/turns.ts'));

/** The threads with the assistant. */
export const chatSessionsApi = lazyApi(() => import('./threads/sessionCalls.ts'));
