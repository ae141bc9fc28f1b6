import { timestampNow } from '@bufbuild/protobuf/wkt';
import {
  AdminListFeedbackRequestSchema,
  AdminListFeedbackResponseSchema,
  AdminUpdateFeedbackRequestSchema,
  AdminUpdateFeedbackResponseSchema,
} from '#schema/vorlane/operations/v1/admin_feedback_pb.ts';
import { feedbackOf } from '../feedback.ts';
import type { Asked, Family } from '../ground/calls.ts';
import { read, reply } from '../ground/messages.ts';
import { offsetPage } from '../ground/pages.ts';
import { Administrators } from './administrators.ts';

/** What became of what users wrote. */
export const adminFeedback: Family = ({ state }) => {
  const administrators = new Administrators(state);
  const shelf = feedbackOf(state);

  function list(asked: Asked) {
    const { status, page: wanted } = read(AdminListFeedbackRequestSchema, asked);
    const found = shelf
      .all()
      .flatMap(({ item }) => (!status || item.status === status ? [item] : []))
      .reverse();
    const { page: items, pageInfo } = offsetPage(found, wanted);
    return reply(AdminListFeedbackResponseSchema, { items, pageInfo });
  }

  function update(asked: Asked) {
    const { status, handleNote } = read(AdminUpdateFeedbackRequestSchema, asked);
    const id = asked.params.id!;
    const owner = shelf.ownerOf(id) ?? 0;
    const handled = { handledBy: BigInt(asked.uid), handledAt: timestampNow() };
    const feedback = shelf.put(owner, id, {
      ...shelf.get(owner, id),
      ...handled,
      status,
      handleNote,
    });
    return reply(AdminUpdateFeedbackResponseSchema, { feedback });
  }

  return {
    calls: [
      administrators.guard(['GET', '/admin/feedback', 'user', list], 'feedback.handle'),
      administrators.guard(
        ['POST', '/admin/feedback/{id}:update', 'user', update],
        'feedback.handle',
      ),
    ],
  };
};
