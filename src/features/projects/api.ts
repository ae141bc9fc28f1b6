import { lazyApi } from '#transport/calls/lazyApi.ts';

export const projectApi = lazyApi(() => import('./calls.ts'));

/** Requests for the members and invitations of projects. */
export const projectMembersApi = lazyApi(() => import('./memberCalls.ts'));

/** Requests for the projects' files in the cloud. */
export const snapshotApi = lazyApi(() => import('./snapshotCalls.ts'));
