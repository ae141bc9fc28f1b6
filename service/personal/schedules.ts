/*
 * Stores appointments and answers requests for them and their reminders. Reminders have no
 * collection of their own: `upcoming` gathers them from the user's appointments, and `acknowledge`
 * writes the whole appointment back to change one of them. The `occurrenceId` connects the two,
 * since a client gets it with the reminder and sends it back to acknowledge exactly that
 * occurrence. `addScheduleEvent` and `reminders` are also used where an accepted suggestion
 * becomes an appointment.
 */
import { randomUUID } from 'node:crypto';
import type { MessageInitShape } from '@bufbuild/protobuf';
import { timestampMs, timestampNow, type Timestamp } from '@bufbuild/protobuf/wkt';
import { create } from '#schema/runtime.ts';
import {
  CreateScheduleEventRequestSchema,
  DeleteScheduleEventRequestSchema,
  ListScheduleEventsRequestSchema,
  ListScheduleEventsResponseSchema,
  ScheduleEventOrigin,
  ScheduleEventReminderSchema,
  ScheduleEventStatus,
  ScheduleReminderStatus,
  UpdateScheduleEventRequestSchema,
  UserScheduleEventSchema,
  type ScheduleEventContent,
  type ScheduleEventReminder,
  type ScheduleReminderInput,
} from '#schema/vorlane/profile/v1/schedule_pb.ts';
import {
  AcknowledgeScheduleReminderRequestSchema,
  AcknowledgeScheduleReminderResponseSchema,
  ListUpcomingRemindersRequestSchema,
  ListUpcomingRemindersResponseSchema,
} from '#schema/vorlane/profile/v1/schedule_reminder_pb.ts';
import type { Controller } from '../controller.ts';
import { Collection } from '../core/collection.ts';
import { dayMs } from '../core/days.ts';
import { asNew, getUnchanged, withChanges } from '../core/etags.ts';
import { HttpError } from '../core/httpError.ts';
import { read, reply, required } from '../core/messages.ts';
import { cursorPage } from '../core/pagination.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import type { State } from '../core/state.ts';
import { staleCode } from '../profile/revision.ts';

/**
 * A missing time counts as 0, the start of 1970, so that comparisons and sorting always have a
 * number.
 */
const timeOf = (timestamp?: Timestamp) => (timestamp ? timestampMs(timestamp) : 0);

/**
 * Whether an appointment ended more than four days ago. After a long weekend, users still get reminders of what they
 * have missed. After weeks of absence, there would be too many.
 */
const isLongOver = ({ startAt, endAt }: ScheduleEventContent) =>
  startAt !== undefined && timeOf(endAt ?? startAt) < Date.now() - 4 * dayMs;

/** Returns the requested reminders. A reminder whose time is unchanged keeps its status. */
export function reminders(inputs: ScheduleReminderInput[], existing: ScheduleEventReminder[] = []) {
  // The inputs are the complete new list: an existing reminder that they don't mention is dropped.
  return inputs.map(({ reminderId, remindAt }) => {
    const earlier = existing.find((each) => each.reminderId === reminderId);
    // Returning the stored object keeps its `occurrenceId` as well. If a reminder moves from 9:00
    // to 9:30, it keeps its `reminderId` but is pending again with a new `occurrenceId`, so an
    // acknowledgement meant for 9:00 no longer matches.
    if (earlier && timeOf(earlier.remindAt) === timeOf(remindAt)) return earlier;
    // An empty id must be replaced as well as a missing one, which is why the id uses `||` and not
    // `??`.
    return create(ScheduleEventReminderSchema, {
      reminderId: reminderId || randomUUID(),
      remindAt,
      status: ScheduleReminderStatus.PENDING,
      occurrenceId: randomUUID(),
    });
  });
}

export const schedulesOf = (state: State) =>
  new Collection(state, 'user_schedule', UserScheduleEventSchema);

/** Stores a new appointment. Unless `fields` says otherwise, it counts as created by the user. */
export function addScheduleEvent(
  state: State,
  uid: number,
  fields: MessageInitShape<typeof UserScheduleEventSchema>,
) {
  // The order matters: `fields` can replace the status and the origin, as an accepted suggestion
  // does with the origin, but not the id, which is set last.
  const event = create(UserScheduleEventSchema, {
    ...asNew(),
    status: ScheduleEventStatus.SCHEDULED,
    origin: ScheduleEventOrigin.USER_CREATED,
    ...fields,
    scheduleId: randomUUID(),
  });
  return schedulesOf(state).put(uid, event.scheduleId, event);
}

/** Handles requests for appointments and their reminders. */
export const schedules: Controller = ({ state }) => {
  const collection = schedulesOf(state);

  function list(call: ApiRequest) {
    const request = read(ListScheduleEventsRequestSchema, call);
    // An empty list of statuses means that any status will do. The range includes its start but
    // not its end: from 9:00 to 10:00, an appointment at 9:00 is found and one at 10:00 is not, so
    // adjoining ranges never share an appointment.
    const found = collection
      .of(call.uid)
      .filter(({ status, content }) => {
        const start = timeOf(content?.startAt);
        return (
          (request.statuses.length === 0 || request.statuses.includes(status)) &&
          start >= timeOf(request.startsAtOrAfter) &&
          (!request.startsBefore || start < timeOf(request.startsBefore))
        );
      })
      // The latest appointments come first, so that a client which reads only the first page gets the future ones.
      .sort((one, other) => timeOf(other.content?.startAt) - timeOf(one.content?.startAt));
    // Pages are cut after filtering and sorting, so they follow the order of the start times and
    // not that of the collection.
    const { page, pageInfo } = cursorPage(found, request.page);
    return reply(ListScheduleEventsResponseSchema, { events: page, pageInfo });
  }

  function add(call: ApiRequest) {
    const request = read(CreateScheduleEventRequestSchema, call);
    const event = addScheduleEvent(state, call.uid, {
      content: required(request.content, 'content'),
      reminders: reminders(request.reminders),
      participantRelationIds: request.participantRelationIds,
    });
    return reply(UserScheduleEventSchema, event);
  }

  function change(call: ApiRequest) {
    const request = read(UpdateScheduleEventRequestSchema, call);
    const current = getUnchanged(collection, call, request.expectedEtag, staleCode);
    // Saving a finished appointment again keeps the time of its completion. Any status other than
    // DONE clears that time, so an appointment that is reopened and finished again gets a new one.
    const completedAt = current.completedAt ?? timestampNow();
    // Content, reminders and participants are replaced as a whole. The stored reminders are passed
    // along so that editing a title, for example, doesn't make acknowledged reminders pending
    // again.
    const event = withChanges(current, {
      content: required(request.content, 'content'),
      reminders: reminders(request.reminders, current.reminders),
      participantRelationIds: request.participantRelationIds,
      status: request.status,
      completedAt: request.status === ScheduleEventStatus.DONE ? completedAt : undefined,
    });
    return reply(UserScheduleEventSchema, collection.put(call.uid, event.scheduleId, event));
  }

  function remove(call: ApiRequest) {
    const { expectedEtag } = read(DeleteScheduleEventRequestSchema, call);
    const { scheduleId } = getUnchanged(collection, call, expectedEtag, staleCode);
    collection.delete(call.uid, scheduleId);
    return { body: {} };
  }

  function upcoming(call: ApiRequest) {
    const { through, page: pageRequest } = read(ListUpcomingRemindersRequestSchema, call);
    // Appointments are filtered first, then their reminders, so a pending reminder is left out if
    // its appointment isn't SCHEDULED or is long over. There is no lower limit for `remindAt`: a
    // reminder missed yesterday is still returned. Listing changes no status, so a reminder comes
    // back with each request until it is acknowledged.
    const found = collection
      .of(call.uid)
      .filter(
        ({ status, content }) =>
          status === ScheduleEventStatus.SCHEDULED && !(content && isLongOver(content)),
      )
      .flatMap(({ scheduleId, content, reminders: all }) =>
        all
          .filter(({ status }) => status === ScheduleReminderStatus.PENDING)
          .filter(({ remindAt }) => timeOf(remindAt) <= timeOf(through))
          .map(({ reminderId, remindAt, occurrenceId }) => ({
            scheduleId,
            reminderId,
            remindAt,
            occurrenceId,
            title: content?.title,
            startAt: content?.startAt,
            timeZone: content?.timeZone,
          })),
      )
      .sort((one, other) => timeOf(one.remindAt) - timeOf(other.remindAt));
    const { page, pageInfo } = cursorPage(found, pageRequest);
    return reply(ListUpcomingRemindersResponseSchema, { reminders: page, pageInfo });
  }

  function acknowledge(call: ApiRequest) {
    const { expectedOccurrenceId } = read(AcknowledgeScheduleReminderRequestSchema, call);
    const event = collection.get(call.uid, call.params.id!);
    const current = event.reminders.find((each) => each.reminderId === call.params.reminder);
    // If the reminder was moved after the client read it, its `occurrenceId` is a new one, and the
    // user hasn't seen the new time yet. A reminder that has been removed has no `occurrenceId` to
    // match the one sent, so it leads to the same error.
    if (current?.occurrenceId !== expectedOccurrenceId) {
      throw new HttpError(
        409,
        'SCHEDULE_REMINDER_CHANGED',
        'The reminder has changed since you read it',
      );
    }
    const reminder = {
      ...current,
      status: ScheduleReminderStatus.ACKNOWLEDGED,
      acknowledgedAt: timestampNow(),
    };
    // Compares objects, not ids, so exactly the reminder found above is exchanged and the order
    // stays the same. The stored one isn't modified. The copy of the event is made without
    // `withChanges`, so its other fields are passed on as they were.
    const allReminders = event.reminders.map((each) => (each === current ? reminder : each));
    collection.put(call.uid, event.scheduleId, { ...event, reminders: allReminders });
    return reply(AcknowledgeScheduleReminderResponseSchema, { reminder });
  }

  const get = ({ uid, params }: ApiRequest) =>
    reply(UserScheduleEventSchema, collection.get(uid, params.id!));

  return {
    calls: [
      ['GET', '/schedules', 'user', list],
      ['POST', '/schedules', 'user', add],
      ['GET', '/schedules/{id}', 'user', get],
      ['PUT', '/schedules/{id}', 'user', change],
      ['DELETE', '/schedules/{id}', 'user', remove],
      ['GET', '/schedule-reminders', 'user', upcoming],
      ['POST', '/schedules/{id}/reminders/{reminder}:acknowledge', 'user', acknowledge],
    ],
  };
};
