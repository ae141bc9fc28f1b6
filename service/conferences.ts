import { ListMyConferencesResponseSchema } from '#schema/vorlane/conference/v1/organizer_pb.ts';
import type { Family } from './ground/calls.ts';
import { reply } from './ground/messages.ts';

/** Nobody organizes a conference here yet. */
export const conferences: Family = () => ({
  calls: [['GET', '/organizer/conferences', 'user', () => reply(ListMyConferencesResponseSchema)]],
});
