import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Requests for the user's profile and goals. */
export const profileApi = lazyApi(() => import('./profileCalls.ts'));

/** Requests for insights that the service gains from the user's conversations. */
export const insightsApi = lazyApi(() => import('./insightCalls.ts'));

/** Requests for the questionnaire that determines the user's persona. */
export const personaApi = lazyApi(() => import('./persona/calls.ts'));
