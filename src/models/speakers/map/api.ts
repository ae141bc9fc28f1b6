import { lazyApi } from '#transport/calls/lazyApi.ts';

/** Who the speakers of a summary run are: read, and changed by the user. */
export const speakerMapApi = lazyApi(() => import('./calls.ts'));
