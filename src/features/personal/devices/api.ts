import { lazyApi } from '#transport/calls/lazyApi.ts';

/** The phones that take push notifications. */
export const pushDevicesApi = lazyApi(() => import('./calls.ts'));
