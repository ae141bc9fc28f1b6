import { expect, test } from 'vitest';
import type { ScheduleEvent } from '../schedule.ts';
import { toLocalTime } from './localTime.ts';
import { mergeReminders, reminderDraft, reminderDraftsOf } from './reminderDrafts.ts';
import {
  refusedFields,
  type ScheduleDraft,
  scheduleDraft,
  toScheduleInput,
} from './scheduleDraft.ts';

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

const draft = (changes: Partial<ScheduleDraft> = {}): ScheduleDraft => ({
  ...scheduleDraft(),
  title: 'Tea',
  start_at: '2026-03-05T15:00',
  ...changes,
});
const leads = (...minutes: string[]) => ({ reminders: minutes.map(reminderDraft) });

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
  expect(content).toEqual(event.content);
  expect(reminders).toEqual([{ reminder_id: 'r', remind_at: '2026-03-05T08:53:00.000Z' }]);
  expect(participant_relation_ids).toEqual(['ann']);
});

test('moves a reminder with the start, unless the user has changed the reminder, too', () => {
  const opened = scheduleDraft(event);
  const moved = { ...opened, start_at: toLocalTime('2026-03-05T10:00:00Z') };
  const remindAt = (reminders: ScheduleDraft['reminders']) =>
    toScheduleInput({ ...moved, reminders }, event).reminders?.map(({ remind_at }) => remind_at);
  expect(remindAt(opened.reminders)).toEqual(['2026-03-05T09:52:30.000Z']);
  expect(remindAt([{ ...opened.reminders[0]!, minutes: '15' }, reminderDraft('')])).toEqual([
    '2026-03-05T09:45:00.000Z',
  ]);
});

test.each([
  ['takes over a change from elsewhere', 'a10 b30', 'a10 b30', 'a5', 'a5'],
  ['keeps changes to different reminders', 'a10 b30', 'a15 b30', 'a10 b60', 'a15 b60'],
  ['prefers the change of the user', 'a10', 'a15', 'a5', 'a15'],
  ['keeps the reminders that both have added', 'a10', 'a10 m15', 'a10 t60', 'a10 t60 m15'],
  ['leaves out a reminder that the user has removed', 'a10 b30', 'b30', 'a10 b30', 'b30'],
  ['keeps a changed reminder that was replaced elsewhere', 'a10', 'a15', 't60', 't60 a15'],
  ['adds the same reminder only once', 'a10', 'a10 m15', 'a10 t15', 'a10 t15'],
])('merges changes to reminders from two devices: %s', (_, known, mine, theirs, merged) => {
  const read = (texts: string) =>
    texts.split(' ').map((text) => ({ key: text[0]!, minutes: text.slice(1) }));
  const found = mergeReminders(read(known), read(mine), read(theirs));
  expect(found.map(({ key, minutes }) => key + minutes).join(' ')).toBe(merged);
});

test('adds no empty row to the first reminder when the appointment is loaded again', () => {
  const bare = { ...event, reminders: [] };
  const known = reminderDraftsOf(bare);
  const mine = [{ ...known[0]!, minutes: '15' }];
  expect(mergeReminders(known, mine, reminderDraftsOf(bare))).toEqual(mine);
});
