/*
 * Makes the requests for appointments and their reminders. The snake_case values of the app are
 * turned into schema messages on the way out, and replies are mapped back on the way in. Reading
 * functions return the mapped reply directly. Changes run through `announced`, which publishes an
 * event to the listeners after the call has succeeded, so a change that fails rejects and
 * publishes nothing. Updates and deletions also send an etag that the caller passes in.
 */
import { enumValue } from '#schema/readers/enumWords.ts';
import {
  CreateScheduleEventRequestSchema,
  ListScheduleEventsRequestSchema,
  ListScheduleEventsResponseSchema,
  ScheduleEventStatus,
  UpdateScheduleEventRequestSchema,
  UserScheduleEventSchema,
} from '#schema/vorlane/profile/v1/schedule_pb.ts';
import {
  AcknowledgeScheduleReminderRequestSchema,
  AcknowledgeScheduleReminderResponseSchema,
  ListUpcomingRemindersRequestSchema,
  ListUpcomingRemindersResponseSchema,
} from '#schema/vorlane/profile/v1/schedule_reminder_pb.ts';
import { apiCall, messageBody, path } from '#transport/calls/apiCall.ts';
import { toCursorPage } from '#transport/calls/pages.ts';
import { dateTextToTimestamp } from '#transport/calls/requestValues.ts';
import { sendEdit } from '#transport/calls/sendEdit.ts';
import { withIdempotencyKey } from '#transport/calls/withIdempotencyKey.ts';
import { currentSessionGeneration } from '#transport/session/generation.ts';
import {
  mapScheduleEvent,
  mapScheduleEventReminder,
  mapScheduleReminder,
  type ScheduleContent,
  type ScheduleEvent,
} from './schedule.ts';
import { publishScheduleChange, type ScheduleChangeEvent } from './scheduleChanges.ts';
import { scheduleContent, scheduleReminders } from './scheduleContent.ts';

interface ScheduleFilter {
  starts_at_or_after?: string;
  starts_before?: string;
  statuses?: ScheduleEvent['status'][];
  page_token?: string;
  limit?: number;
}

export interface ScheduleEventInput {
  content: ScheduleContent;
  /** A reminder without an id is created. */
  reminders?: { reminder_id?: string; remind_at: string }[];
  participant_relation_ids?: string[];
}

/**
 * Shared by create and update, so a field added here is sent by both.
 */
const eventBody = (input: ScheduleEventInput) => ({
  content: scheduleContent(input.content),
  reminders: scheduleReminders(input.reminders),
  participantRelationIds: input.participant_relation_ids,
});

/** Runs a change, and publishes it to the listeners in `scheduleChanges.ts`. */
async function announced<Result>(
  change: () => Promise<Result>,
  describe: (result: Result) => ScheduleChangeEvent,
): Promise<Result> {
  // Read before the request starts, because the session may change while the reply is pending. The
  // event then carries the generation in which the change began, not the one in which it ended.
  const generation = currentSessionGeneration();
  const result = await change();
  publishScheduleChange(describe(result), generation);
  return result;
}

/**
 * Create and update both publish this type, so a listener can't tell from the type whether the
 * appointment is new.
 */
const saved = (event: ScheduleEvent): ScheduleChangeEvent => ({ type: 'saved', event });

/**
 * Used for each reply that is a single appointment, so get, create and update return the same
 * mapped type.
 */
const asEvent = { reply: UserScheduleEventSchema, read: mapScheduleEvent };

/**
 * The limit and the page token are split from the filter because they are sent under dotted names
 * beside the fields of the message. A call without arguments asks for 50 appointments and sets no
 * filter.
 */
export const listScheduleEvents = ({ limit = 50, page_token, ...filter }: ScheduleFilter = {}) =>
  apiCall('GET', '/schedules', {
    query: {
      ...messageBody(ListScheduleEventsRequestSchema, {
        startsAtOrAfter: dateTextToTimestamp(filter.starts_at_or_after),
        startsBefore: dateTextToTimestamp(filter.starts_before),
        statuses: filter.statuses?.map((status) => enumValue(ScheduleEventStatus, status)),
      }),
      'page.limit': limit,
      'page.page_token': page_token,
    },
    reply: ListScheduleEventsResponseSchema,
    read: ({ events, pageInfo }) => toCursorPage(events.map(mapScheduleEvent), pageInfo),
  });

export const getScheduleEvent = (scheduleId: string) =>
  apiCall('GET', path`/schedules/${scheduleId}`, asEvent);

/**
 * The wrapper supplies the key, and it must go into the message, so that a repeated request can be
 * recognised as the same creation.
 */
export const createScheduleEvent = withIdempotencyKey(({ key }, input: ScheduleEventInput) =>
  announced(
    () =>
      apiCall('POST', '/schedules', {
        ...asEvent,
        body: messageBody(CreateScheduleEventRequestSchema, {
          ...eventBody(input),
          idempotency: { key },
        }),
      }),
    saved,
  ),
);

export const updateScheduleEvent = (
  scheduleId: string,
  input: ScheduleEventInput & { status: ScheduleEvent['status'] },
  expectedEtag: string,
) =>
  announced(
    () =>
      sendEdit({
        wanted: input,
        // Builds the body from its parameter and not from `input`, so it fits whichever version of
        // the appointment `sendEdit` passes in. The id and the etag stay those of this call.
        bodyOf: (event) =>
          messageBody(UpdateScheduleEventRequestSchema, {
            scheduleId,
            ...eventBody(event),
            status: enumValue(ScheduleEventStatus, event.status),
            expectedEtag,
          }),
        send: (body) => apiCall('PUT', path`/schedules/${scheduleId}`, { ...asEvent, body }),
        read: () => getScheduleEvent(scheduleId),
      }),
    saved,
  );

/**
 * The etag goes into the query because this request has no body. The event is built from the id
 * that was passed in, not from the reply.
 */
export const deleteScheduleEvent = (scheduleId: string, expectedEtag: string) =>
  announced(
    () =>
      apiCall('DELETE', path`/schedules/${scheduleId}`, {
        query: { expected_etag: expectedEtag },
      }),
    () => ({ type: 'deleted', scheduleId }),
  );

/** Returns the reminders that are due until `through`. */
export async function listUpcomingReminders(through: string, pageToken?: string, limit = 50) {
  // Stops before the request if there is no usable end time. Because the function is async, the
  // caller gets a rejected promise, not a synchronous exception.
  const until = dateTextToTimestamp(through);
  if (!until) throw new Error('reminder through is required');
  return apiCall('GET', '/schedule-reminders', {
    query: {
      ...messageBody(ListUpcomingRemindersRequestSchema, { through: until }),
      'page.limit': limit,
      'page.page_token': pageToken,
    },
    reply: ListUpcomingRemindersResponseSchema,
    read: ({ reminders, pageInfo }) => toCursorPage(reminders.map(mapScheduleReminder), pageInfo),
  });
}

/**
 * The reply holds only the reminder, so the event adds the id of its appointment for the
 * listeners.
 */
export const acknowledgeScheduleReminder = (
  scheduleId: string,
  reminderId: string,
  expectedOccurrenceId?: string,
) =>
  announced(
    () =>
      apiCall('POST', path`/schedules/${scheduleId}/reminders/${reminderId}:acknowledge`, {
        body: messageBody(AcknowledgeScheduleReminderRequestSchema, {
          scheduleId,
          reminderId,
          expectedOccurrenceId,
        }),
        reply: AcknowledgeScheduleReminderResponseSchema,
        read: ({ reminder }) => mapScheduleEventReminder(reminder),
      }),
    (reminder) => ({ type: 'acknowledged', scheduleId, reminder }),
  );
