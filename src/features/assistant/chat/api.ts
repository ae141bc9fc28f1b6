import { lazyApi } from '#transport/calls/lazyApi.ts';

/** The requests for suggested questions, token usage and proposals. */
export const chatApi = lazyApi(() => import('./calls.ts'));

export const chatTurnsApi = lazyApi(() => import('./turns/turns.ts'));

/** The requests that list, read and change threads. */
export const chatSessionsApi = lazyApi(() => import('./threads/sessionCalls.ts'));
