/*
 * Lets administrators with `feedback.handle` read the feedback of all users and record how it was
 * dealt with. Entries are stored under the user who sent them, so `update` first finds that owner
 * and writes the entry back under the same id.
 */
import { timestampNow } from '@bufbuild/protobuf/wkt';
import {
  AdminListFeedbackRequestSchema,
  AdminListFeedbackResponseSchema,
  AdminUpdateFeedbackRequestSchema,
  AdminUpdateFeedbackResponseSchema,
} from '#schema/vorlane/operations/v1/admin_feedback_pb.ts';
import { feedbackOf } from '../feedback.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { Controller } from '../controller.ts';
import { read, reply } from '../core/messages.ts';
import { offsetPage } from '../core/pagination.ts';
import { Administrators } from './administrators.ts';

export const adminFeedback: Controller = ({ state }) => {
  const administrators = new Administrators(state);
  const collection = feedbackOf(state);

  function list(call: ApiRequest) {
    const { status, page: pageRequest } = read(AdminListFeedbackRequestSchema, call);
    // Filters before paging, so the page details count only matching entries. Status 0 means no
    // filter, and `reverse` puts the entries stored last first.
    const found = collection
      .all()
      .flatMap(({ item }) => (!status || item.status === status ? [item] : []))
      .reverse();
    const { page: items, pageInfo } = offsetPage(found, pageRequest);
    return reply(AdminListFeedbackResponseSchema, { items, pageInfo });
  }

  function update(call: ApiRequest) {
    const { status, handleNote } = read(AdminUpdateFeedbackRequestSchema, call);
    const id = call.params.id!;
    const owner = collection.ownerOf(id) ?? 0;
    // Set at every update whatever the new status, so the entry names the administrator who
    // changed it last.
    const handled = { handledBy: BigInt(call.uid), handledAt: timestampNow() };
    // The stored entry is spread first, so the new values win. The status and note of the request
    // replace the old ones even if the request leaves them out.
    const feedback = collection.put(owner, id, {
      ...collection.get(owner, id),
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
