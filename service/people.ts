import { ListProfileRelationsResponseSchema } from '#schema/vorlane/profile/v1/relation_pb.ts';
import type { Family } from './ground/calls.ts';
import { reply } from './ground/messages.ts';

/** The people around a user. The service knows nobody yet. */
export const people: Family = () => ({
  calls: [['GET', '/profile/relations', 'user', () => reply(ListProfileRelationsResponseSchema)]],
});
