import { AssistantCapabilitiesSchema } from '#schema/vorlane/assistant/v1/capabilities_pb.ts';
import { ListProfileChatSessionsResponseSchema } from '#schema/vorlane/profile/v1/chat_session_pb.ts';
import type { Family } from './ground/calls.ts';
import { reply } from './ground/messages.ts';

/** No model answers here, so there are no threads and no skills. */
export const assistant: Family = () => ({
  calls: [
    ['GET', '/profile/chat/sessions', 'user', () => reply(ListProfileChatSessionsResponseSchema)],
    [
      'GET',
      '/assistant/capabilities',
      'user',
      () => reply(AssistantCapabilitiesSchema, { projects: true }),
    ],
  ],
});
