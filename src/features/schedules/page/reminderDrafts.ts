import { randomUuid } from '#base/random.ts';
import type { ScheduleEvent } from '../schedule.ts';

/** A reminder as the form holds it. */
export interface ReminderDraft {
  /** Names its row. */
  key: string;
  /** How long before the start, in minutes; empty for no reminder. */
  minutes: string;
  reminder_id?: string;
  /** As it was read. */
  original?: { minutes: string; time: string };
}

export const reminderPresets = [0, 5, 10, 15, 30, 60, 120, 1440];
export const mostReminders = 5;
const longestLead = 10_080;
const minute = 60_000;

export const reminderDraft = (minutes = ''): ReminderDraft => ({ key: randomUuid(), minutes });

/** The reminders of an appointment, or one empty row. */
export function reminderDraftsOf({ content, reminders }: ScheduleEvent): ReminderDraft[] {
  const start = Date.parse(content.start_at);
  const drafts = reminders
    .filter(({ status }) => status !== 'cancelled')
    .map(({ reminder_id, remind_at }) => {
      const minutes = String((start - Date.parse(remind_at)) / minute);
      return { key: reminder_id, minutes, reminder_id, original: { minutes, time: remind_at } };
    });
  return drafts.length > 0 ? drafts : [reminderDraft()];
}

const isGiven = ({ minutes }: ReminderDraft) => minutes.trim() !== '';

function isValid({ minutes, original }: ReminderDraft): boolean {
  const lead = Number(minutes);
  if (!Number.isFinite(lead) || lead < 0) return false;
  return minutes === original?.minutes || (Number.isInteger(lead) && lead <= longestLead);
}

/** The name of a reminder's field. */
export const reminderFieldName = (row: number): string =>
  row === 0 ? 'remind_before' : `remind_before_${row}`;

/** Why the reminders cannot be saved, by the name of the field. */
export function refusedReminders(drafts: readonly ReminderDraft[]) {
  const refused = new Map<string, 'schedule.reminderInvalid' | 'schedule.reminderDuplicate'>();
  const known = new Set<number>();
  drafts.forEach((draft, row) => {
    if (!isGiven(draft)) return;
    const lead = Number(draft.minutes);
    if (!isValid(draft)) refused.set(reminderFieldName(row), 'schedule.reminderInvalid');
    else if (known.has(lead)) refused.set(reminderFieldName(row), 'schedule.reminderDuplicate');
    known.add(lead);
  });
  return refused;
}

/** The reminders to save with the start. One that was not changed moves with it. */
export function toReminderInputs(
  drafts: readonly ReminderDraft[],
  start: string,
  loadedStart = start,
) {
  if (drafts.length > mostReminders || refusedReminders(drafts).size > 0)
    throw new Error('Invalid schedule reminders');
  return drafts.filter(isGiven).map(({ minutes, original, reminder_id }) => {
    const time =
      original?.minutes === minutes
        ? Date.parse(original.time) + Date.parse(start) - Date.parse(loadedStart)
        : Date.parse(start) - Number(minutes) * minute;
    return { reminder_id, remind_at: new Date(time).toISOString() };
  });
}
