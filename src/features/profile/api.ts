import { lazyApi } from '#transport/calls/lazyApi.ts';

/** What the service has learned of the user, and the user's goals. */
export const profileApi = lazyApi(() => import('./profileCalls.ts'));

/** What the service makes of the user's conversations: their functions, recent insights, looks back. */
export const insightsApi = lazyApi(() => import('./insightCalls.ts'));

/** The questions whose answers give the user's persona. */
export const personaApi = lazyApi(() => import('./persona/calls.ts'));
