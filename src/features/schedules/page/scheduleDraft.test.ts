/*
 * Tests the way of an appointment through the form: `scheduleDraft` fills the fields,
 * `refusedFields` checks them, and `toScheduleInput` converts them for saving. The stored
 * appointment has values that the form can't show or would refuse, so the tests prove that these
 * survive an unchanged save.
 */
import { expect, test } from 'vitest';
import type { ScheduleEvent } from '../schedule.ts';
import { toLocalTime } from './localTime.ts';
import { reminderDraft } from './reminderDrafts.ts';
import {
  refusedFields,
  type ScheduleDraft,
  scheduleDraft,
  toScheduleInput,
} from './scheduleDraft.ts';

/**
 * The 30 seconds are lost in the field, which holds only hours and minutes.
 */
const start = '2026-03-05T09:00:30.000Z';

/** The reminder is seven and a half minutes before the start. */
const event: ScheduleEvent = {
  schedule_id: 'e',
  status: 'scheduled',
  origin: 'suggested',
  etag: '1',
  content: { title: 'Lunch', start_at: start, time_zone: 'Asia/Tokyo' },
  reminders: [{ reminder_id: 'r', remind_at: '2026-03-05T08:53:00.000Z', status: 'pending' }],
  participant_relation_ids: ['ann'],
};

/**
 * A draft without errors, so that a row of the table fails only because of its own changes.
 */
const draft = (changes: Partial<ScheduleDraft> = {}): ScheduleDraft => ({
  ...scheduleDraft(),
  title: 'Tea',
  start_at: '2026-03-05T15:00',
  ...changes,
});
const leads = (...minutes: string[]) => ({ reminders: minutes.map(reminderDraft) });

// The end must be later than the start, so an equal time is refused and one minute more is enough.
// A blank reminder is ignored. In the last row, -1 is invalid and the second 5 is the duplicate.
// 7.5 is refused here because it was typed, not loaded.
test.each([
  [{}, []],
  [{ title: ' ', start_at: '2026-03-05T' }, ['schedule.nameRequired', 'schedule.startRequired']],
  [{ end_at: '2026-03-05T15:00' }, ['schedule.endAfterStart']],
  [{ end_at: '2026-03-05T15:01' }, []],
  [leads('10080', ''), []],
  [leads('10081'), ['schedule.reminderInvalid']],
  [leads('7.5'), ['schedule.reminderInvalid']],
  [leads('5', '-1', '5'), ['schedule.reminderInvalid', 'schedule.reminderDuplicate']],
])('for a draft with %j, returns the errors %j', (changes, reasons) => {
  expect([...refusedFields(draft(changes)).values()]).toEqual(reasons);
});

test('saves an appointment without changes if the user has changed nothing', () => {
  const { content, reminders, participant_relation_ids } = toScheduleInput(
    scheduleDraft(event),
    event,
  );
  // The time zone stays that of the appointment, whatever the device uses. `toEqual` ignores the
  // optional fields that are undefined.
  expect(content).toEqual(event.content);
  expect(reminders).toEqual([{ reminder_id: 'r', remind_at: '2026-03-05T08:53:00.000Z' }]);
  expect(participant_relation_ids).toEqual(['ann']);
});

test('moves a reminder with the start, unless the user has changed the reminder, too', () => {
  const opened = scheduleDraft(event);
  const moved = { ...opened, start_at: toLocalTime('2026-03-05T10:00:00Z') };
  const remindAt = (reminders: ScheduleDraft['reminders']) =>
    toScheduleInput({ ...moved, reminders }, event).reminders?.map(({ remind_at }) => remind_at);
  // The new start has no seconds, so 7.5 minutes before 10:00:00 is 09:52:30.
  expect(remindAt(opened.reminders)).toEqual(['2026-03-05T09:52:30.000Z']);
  // The changed lead counts from the new start, and the blank row isn't saved.
  expect(remindAt([{ ...opened.reminders[0]!, minutes: '15' }, reminderDraft('')])).toEqual([
    '2026-03-05T09:45:00.000Z',
  ]);
});

test('creates a reminder again that another device has deleted', () => {
  // The draft still has the id "r", but the newest version doesn't, so the id is left out and the
  // time is kept.
  const { reminders } = toScheduleInput(scheduleDraft(event), { ...event, reminders: [] });
  expect(reminders).toEqual([{ reminder_id: undefined, remind_at: '2026-03-05T08:53:00.000Z' }]);
});
