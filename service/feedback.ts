import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  FeedbackSchema,
  FeedbackStatus,
  SubmitFeedbackRequestSchema,
  SubmitFeedbackResponseSchema,
} from '#schema/vorlane/operations/v1/feedback_pb.ts';
import type { Asked, Family } from './ground/calls.ts';
import { read, reply } from './ground/messages.ts';
import { Shelf } from './ground/shelf.ts';
import type { State } from './ground/state.ts';
import { accountsOf } from './signin/accounts.ts';

export const feedbackOf = (state: State) => new Shelf(state, 'feedback', FeedbackSchema);

/** What users write about the application. */
export const feedback: Family = ({ state }) => {
  const shelf = feedbackOf(state);

  function submit(asked: Asked) {
    const written = create(FeedbackSchema, {
      ...read(SubmitFeedbackRequestSchema, asked),
      $typeName: undefined,
      id: BigInt(state.nextId('feedback')),
      userId: BigInt(asked.uid),
      username: accountsOf(state).get(asked.uid)!.username,
      status: FeedbackStatus.NEW,
      createdAt: timestampNow(),
    });
    shelf.put(asked.uid, written.id, written);
    return reply(SubmitFeedbackResponseSchema, { feedback: written });
  }

  return { calls: [['POST', '/feedback', 'user', submit]] };
};
