import { deviceTimeZone } from '#i18n/deviceTimeZone.ts';
import type { TextKey } from '#i18n/keys.ts';
import type { ScheduleEventInput } from '../calls.ts';
import type { ScheduleEvent } from '../schedule.ts';
import { fromLocalTime, toLocalTime } from './localTime.ts';
import {
  type ReminderDraft,
  refusedReminders,
  reminderDraft,
  reminderDraftsOf,
  toReminderInputs,
} from './reminderDrafts.ts';

/** The fields of the form for an appointment. The times are in the time zone of the device. */
export interface ScheduleDraft {
  title: string;
  notes: string;
  start_at: string;
  end_at: string;
  location: string;
  reminders: ReminderDraft[];
}

export interface SubmittedSchedule {
  draft: ScheduleDraft;
  /** Identifies the form, so that a retry doesn't create a second appointment. */
  formId: string;
}

/** Returns the fields for an appointment. A new one has a reminder at its start. */
export const scheduleDraft = (event?: ScheduleEvent): ScheduleDraft => ({
  title: event?.content.title ?? '',
  notes: event?.content.notes ?? '',
  start_at: toLocalTime(event?.content.start_at),
  end_at: toLocalTime(event?.content.end_at),
  location: event?.content.location ?? '',
  reminders: event ? reminderDraftsOf(event) : [reminderDraft('0')],
});

const timesOf = ({ start_at, end_at }: ScheduleDraft, event?: ScheduleEvent) => ({
  start: fromLocalTime(start_at, event?.content.start_at),
  end: fromLocalTime(end_at, event?.content.end_at),
});

/** Returns the errors that prevent saving, by the name of the field and in the order of the fields. */
export function refusedFields(draft: ScheduleDraft, event?: ScheduleEvent): Map<string, TextKey> {
  const refused = new Map<string, TextKey>();
  const { start, end } = timesOf(draft, event);
  if (!draft.title.trim()) refused.set('title', 'schedule.nameRequired');
  if (!start) refused.set('start_at', 'schedule.startRequired');
  if (draft.end_at && !end) refused.set('end_at', 'schedule.startRequired');
  if (start && end && Date.parse(end) <= Date.parse(start))
    refused.set('end_at', 'schedule.endAfterStart');
  return new Map([...refused, ...refusedReminders(draft.reminders)]);
}

/** Converts the fields for saving. They must have no errors. `event` is the newest version of the appointment. */
export function toScheduleInput(draft: ScheduleDraft, event?: ScheduleEvent): ScheduleEventInput {
  const { start, end } = timesOf(draft, event);
  const storedIds = event?.reminders.map(({ reminder_id }) => reminder_id);
  return {
    content: {
      title: draft.title.trim(),
      notes: draft.notes.trim() || undefined,
      start_at: start!,
      end_at: end,
      time_zone: event?.content.time_zone || deviceTimeZone(),
      location: draft.location.trim() || undefined,
    },
    reminders: toReminderInputs(draft.reminders, start!).map(({ reminder_id, remind_at }) => ({
      // Another device may have deleted the reminder. Without its id, the service creates it again.
      reminder_id: storedIds?.find((id) => id === reminder_id),
      remind_at,
    })),
    participant_relation_ids: event?.participant_relation_ids,
  };
}
