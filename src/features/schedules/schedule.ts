/*
 * Defines the appointments and reminders that the client works with, and converts the service's
 * protobuf messages into them. The mappers reject a message without its ids or a known status, so
 * later code needn't check for these. Empty optional strings become undefined, and timestamps
 * become ISO 8601 text. `mapScheduleEvent` builds a whole appointment from the smaller mappers, so
 * one invalid reminder makes the whole appointment fail, while `mapScheduleReminder` converts the
 * flat entries of the upcoming list.
 */
import type { Timestamp } from '@bufbuild/protobuf/wkt';
import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import {
  type ScheduleEventContent,
  ScheduleEventOrigin,
  type ScheduleEventReminder as ScheduleEventReminderMessage,
  ScheduleEventStatus,
  ScheduleReminderStatus,
  type UserScheduleEvent,
} from '#schema/vorlane/profile/v1/schedule_pb.ts';
import type { UpcomingScheduleReminder } from '#schema/vorlane/profile/v1/schedule_reminder_pb.ts';
import {
  invalidReply,
  requirePart,
  timestampToIso,
  toSafeInteger,
} from '#transport/calls/replyChecks.ts';

/** The part of an appointment that the user writes. Times are in ISO 8601 format. */
export interface ScheduleContent {
  title: string;
  notes?: string;
  start_at: string;
  end_at?: string;
  time_zone: string;
  location?: string;
}

/** A reminder of an appointment, and its status. */
export interface ScheduleEventReminder {
  reminder_id: string;
  /** The occurrence of the appointment to which the status belongs. */
  occurrence_id?: string;
  remind_at: string;
  /**
   * Only 'pending' and 'delivered' reminders are shown to the user.
   */
  status: WordOf<typeof ScheduleReminderStatus>;
  delivered_at?: string;
  acknowledged_at?: string;
}

/** An appointment of the user. */
export interface ScheduleEvent {
  schedule_id: string;
  content: ScheduleContent;
  reminders: ScheduleEventReminder[];
  /**
   * An appointment with any status other than 'scheduled' shows no reminders, whatever their own
   * status is.
   */
  status: WordOf<typeof ScheduleEventStatus>;
  origin: WordOf<typeof ScheduleEventOrigin>;
  source_moment_id?: number;
  /** Ids of the people who take part, as stored in the user's profile. */
  participant_relation_ids: string[];
  completed_at?: string;
  created_at?: string;
  updated_at?: string;
  etag: string;
}

/** A due or upcoming reminder, with everything that is needed to show it. */
export interface ScheduleReminder {
  schedule_id: string;
  reminder_id: string;
  /**
   * Part of the reminder's key. Without it, `remind_at` takes its place, so moving such a reminder
   * gives it a new key.
   */
  occurrence_id?: string;
  title: string;
  start_at: string;
  /**
   * Decides when the reminder is due and its place in the list. It is compared as a parsed time,
   * not as text.
   */
  remind_at: string;
  time_zone: string;
}

/**
 * For times that must be present. Optional ones use `timestampToIso` alone and may stay undefined.
 */
const requireTime = (time: Timestamp | undefined, name: string): string =>
  requirePart(timestampToIso(time), name);

/**
 * Protobuf sends a missing string as '', so empty notes and locations become undefined. Title and
 * time zone are passed on even if empty.
 */
const mapContent = (content: ScheduleEventContent): ScheduleContent => ({
  title: content.title,
  notes: content.notes || undefined,
  start_at: requireTime(content.startAt, 'schedule start_at'),
  end_at: timestampToIso(content.endAt),
  time_zone: content.timeZone,
  location: content.location || undefined,
});

/**
 * Passed directly to `map`, which also hands over the index. A second parameter added here would
 * receive that index.
 */
export function mapScheduleEventReminder(
  reminder?: ScheduleEventReminderMessage,
): ScheduleEventReminder {
  const status = enumWord(ScheduleReminderStatus, reminder?.status);
  // The empty occurrence id below must become undefined: the reminder's key uses `??`, which would
  // keep '' and ignore `remind_at`, so a moved reminder would keep its key.
  if (!reminder?.reminderId || !status) throw invalidReply('schedule reminder is required');
  return {
    reminder_id: reminder.reminderId,
    occurrence_id: reminder.occurrenceId || undefined,
    remind_at: requireTime(reminder.remindAt, 'schedule remind_at'),
    status,
    delivered_at: timestampToIso(reminder.deliveredAt),
    acknowledged_at: timestampToIso(reminder.acknowledgedAt),
  };
}

export function mapScheduleEvent(event: UserScheduleEvent): ScheduleEvent {
  const status = enumWord(ScheduleEventStatus, event.status);
  const origin = enumWord(ScheduleEventOrigin, event.origin);
  // Checked before mapping, so `content`, `status` and `origin` are known to be present below. A
  // source moment id of 0 counts as none.
  if (!event.scheduleId || !event.content || !status || !origin)
    throw invalidReply('schedule event is required');
  return {
    schedule_id: event.scheduleId,
    content: mapContent(event.content),
    reminders: event.reminders.map(mapScheduleEventReminder),
    status,
    origin,
    source_moment_id: toSafeInteger(event.sourceMomentId, 'source_moment_id') || undefined,
    participant_relation_ids: event.participantRelationIds,
    completed_at: timestampToIso(event.completedAt),
    created_at: timestampToIso(event.createdAt),
    updated_at: timestampToIso(event.updatedAt),
    etag: event.etag,
  };
}

export function mapScheduleReminder(reminder: UpcomingScheduleReminder): ScheduleReminder {
  // Both ids are part of the key by which reminders are compared, acknowledged and remembered as
  // shown. With an empty one, different reminders could share a key and replace each other.
  if (!reminder.scheduleId || !reminder.reminderId)
    throw invalidReply('reminder identity is required');
  return {
    schedule_id: reminder.scheduleId,
    reminder_id: reminder.reminderId,
    occurrence_id: reminder.occurrenceId || undefined,
    title: reminder.title,
    start_at: requireTime(reminder.startAt, 'schedule start_at'),
    remind_at: requireTime(reminder.remindAt, 'schedule remind_at'),
    time_zone: reminder.timeZone,
  };
}
