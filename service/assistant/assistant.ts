import { AssistantCapabilitiesSchema } from '#schema/vorlane/assistant/v1/capabilities_pb.ts';
import {
  ChatStarterBatchSchema,
  ChatStartersRequestSchema,
} from '#schema/vorlane/profile/v1/chat_starter_pb.ts';
import { GetProfileChatUsageResponseSchema } from '#schema/vorlane/profile/v1/chat_usage_pb.ts';
import type { Family } from '../ground/calls.ts';
import type { Asked } from '../ground/asked.ts';
import { read, reply } from '../ground/messages.ts';

const questions = [
  ['What did we decide?', 'Who spoke about tides?', 'What is still open?', 'Any ideas for spring?'],
  ['What did Agnes build?', 'Where are the birds?', 'What went wrong?', 'Who needs an answer?'],
];

/** What the assistant can do and offers. No model answers here: it finds words in conversations. */
export const assistant: Family = () => {
  function starters(asked: Asked) {
    const { expectedBatchId } = read(ChatStartersRequestSchema, asked);
    const batch = expectedBatchId === '0' ? 1 : 0;
    return reply(ChatStarterBatchSchema, {
      batchId: String(batch),
      state: 'ready',
      items: questions[batch]!.map((question, id) => ({ id: `${batch}-${id}`, question })),
    });
  }

  return {
    calls: [
      ['POST', '/profile/chat/starters', 'user', starters],
      [
        'GET',
        '/profile/chat/usage',
        'user',
        () => reply(GetProfileChatUsageResponseSchema, { total: {} }),
      ],
      [
        'GET',
        '/assistant/capabilities',
        'user',
        () =>
          reply(AssistantCapabilitiesSchema, {
            agent: true,
            skills: true,
            routines: true,
            memory: true,
            projects: true,
          }),
      ],
    ],
  };
};
