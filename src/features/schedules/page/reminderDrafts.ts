import { randomUuid } from '#base/random.ts';
import type { ScheduleEvent } from '../schedule.ts';

export interface ReminderDraft {
  /** Identifies the row in the form. */
  key: string;
  /** The minutes before the start. Empty for no reminder. */
  minutes: string;
  reminder_id?: string;
  /** The stored value of `minutes`. It stays valid even if the form would refuse it, for example 7.5 minutes. */
  loaded?: string;
}

export const reminderPresets = [0, 5, 10, 15, 30, 60, 120, 1440];
export const mostReminders = 5;
/** A week, in minutes. */
const longestLead = 10_080;
const minute = 60_000;

export const reminderDraft = (minutes = ''): ReminderDraft => ({ key: randomUuid(), minutes });

/** Returns the reminders of an appointment for the form, or an empty row if there are none. */
export function reminderDraftsOf({ content, reminders }: ScheduleEvent): ReminderDraft[] {
  const start = Date.parse(content.start_at);
  const drafts = reminders
    .filter(({ status }) => status !== 'cancelled')
    .map(({ reminder_id, remind_at }) => {
      const minutes = String((start - Date.parse(remind_at)) / minute);
      return { key: reminder_id, minutes, reminder_id, loaded: minutes };
    });
  return drafts.length > 0 ? drafts : [reminderDraft()];
}

const isGiven = ({ minutes }: ReminderDraft) => minutes.trim() !== '';

function isValid({ minutes, loaded }: ReminderDraft): boolean {
  const lead = Number(minutes);
  if (!Number.isFinite(lead) || lead < 0) return false;
  return minutes === loaded || (Number.isInteger(lead) && lead <= longestLead);
}

export const reminderFieldName = (row: number): string =>
  row === 0 ? 'remind_before' : `remind_before_${row}`;

/** Returns the errors that prevent saving, by the name of the field. */
export function refusedReminders(drafts: readonly ReminderDraft[]) {
  const refused = new Map<string, 'schedule.reminderInvalid' | 'schedule.reminderDuplicate'>();
  const seenMinutes = new Set<number>();
  drafts.forEach((draft, row) => {
    if (!isGiven(draft)) return;
    const lead = Number(draft.minutes);
    if (!isValid(draft)) refused.set(reminderFieldName(row), 'schedule.reminderInvalid');
    else if (seenMinutes.has(lead))
      refused.set(reminderFieldName(row), 'schedule.reminderDuplicate');
    seenMinutes.add(lead);
  });
  return refused;
}

/** Converts the reminders for saving. Their times are calculated from the start of the appointment. */
export function toReminderInputs(drafts: readonly ReminderDraft[], start: string) {
  if (drafts.length > mostReminders || refusedReminders(drafts).size > 0)
    throw new Error('Invalid schedule reminders');
  return drafts.filter(isGiven).map(({ minutes, reminder_id }) => {
    const time = Date.parse(start) - Math.round(Number(minutes) * minute);
    return { reminder_id, remind_at: new Date(time).toISOString() };
  });
}
