import { lazyApi } from '#transport/calls/lazyApi.ts';

export const projectApi = lazyApi(() => import('./calls.ts'));

/** Members of projects, and the invitations that make them. */
export const projectMembersApi = lazyApi(() => import('./memberCalls.ts'));

/** The copies of the projects' files in the cloud. */
export const snapshotApi = lazyApi(() => import('./snapshotCalls.ts'));
