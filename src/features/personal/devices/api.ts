import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Requests for the phones that get push notifications. */
export const pushDevicesApi = lazyApi(() => import('./calls.ts'));
