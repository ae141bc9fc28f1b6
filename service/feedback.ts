/*
 * Lets signed-in users send feedback: `submit` turns the request into a message, stores it under
 * the caller's id and answers with what it stored.
 */
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  FeedbackSchema,
  FeedbackStatus,
  SubmitFeedbackRequestSchema,
  SubmitFeedbackResponseSchema,
} from '#schema/vorlane/operations/v1/feedback_pb.ts';
import type { Controller } from './controller.ts';
import { Collection } from './core/collection.ts';
import { read, reply } from './core/messages.ts';
import type { ApiRequest } from './core/routeTypes.ts';
import { accountsOf } from './signin/accounts.ts';

/** Stores what users write about the application. */
export const feedback: Controller = ({ state }) => {
  const collection = new Collection(state, 'feedback', FeedbackSchema);

  function submit(call: ApiRequest) {
    // The fields after the spread win, so a request can't choose its own id, author, status or
    // time. Clearing `$typeName` keeps the request's type name out of the new message.
    const written = create(FeedbackSchema, {
      ...read(SubmitFeedbackRequestSchema, call),
      $typeName: undefined,
      id: BigInt(state.nextId('feedback')),
      userId: BigInt(call.uid),
      username: accountsOf(state).get(call.uid)!.username,
      status: FeedbackStatus.NEW,
      createdAt: timestampNow(),
    });
    collection.put(call.uid, written.id, written);
    return reply(SubmitFeedbackResponseSchema, { feedback: written });
  }

  return { calls: [['POST', '/feedback', 'user', submit]] };
};
