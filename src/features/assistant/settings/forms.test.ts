/*
 * Checks how the routine and skill forms are read into records: which values are trimmed, which
 * field is reported as invalid, and that opening and saving a routine keeps its trigger.
 */
import { expect, test } from 'vitest';
import type { RoutineTrigger } from './records.ts';
import {
  addRoutineKeyword,
  readRoutineForm,
  type RoutineForm,
  routineForm,
} from './routines/routineForm.ts';
import { readSkillForm } from './skills/skillForm.ts';

/**
 * Starts from the default form, whose schedule is weekdays at 8:00, as the first case below shows.
 * The spaces around the name are there to be trimmed.
 */
const filled = { ...routineForm(), name: ' Review ', instructions: 'Sum up', time_zone: 'UTC' };

// A string is the name of the field expected to be rejected; an object is part of the expected
// trigger. The event case leaves `time` empty to show that the time is not checked in that mode.
test.each<[Partial<RoutineForm>, object | string]>([
  [{}, { cron: '0 8 * * 1-5', time_zone: 'UTC' }],
  [{ repeat: 'weekly', days: [3, 0], time: '21:05' }, { cron: '5 21 * * 0,3' }],
  [{ repeat: 'weekly', days: [] }, 'days'],
  [{ time: '24:00' }, 'time'],
  [{ time: '7:5' }, 'time'],
  [{ repeat: 'custom', cron: ' 0  9 1 * * ' }, { cron: '0 9 1 * *' }],
  [{ repeat: 'custom', cron: '0 9 * *' }, 'cron'],
  [{ mode: 'event', keywords: [' lathe', 'lathe', ''], time: '' }, { keywords: ['lathe'] }],
  [{ name: ' ' }, 'name'],
  [{ instructions: 'a'.repeat(8001) }, 'instructions'],
])('reads a routine form with %j as %j', (changes, kept) => {
  const read = readRoutineForm({ ...filled, ...changes });
  if (typeof kept === 'string') expect(read).toBe(kept);
  else expect(read).toMatchObject({ name: 'Review', trigger: kept });
});

test.each<[RoutineTrigger, Partial<RoutineForm>]>([
  [{ kind: 'schedule', cron: '15 18 * * 1,3,5', time_zone: 'Asia/Tokyo' }, { days: [1, 3, 5] }],
  [{ kind: 'schedule', cron: '0 9 1 * *', time_zone: 'UTC' }, { repeat: 'custom' }],
  [{ kind: 'event', event_type: 'meeting.ready', keywords: ['lathe'] }, { mode: 'event' }],
])('keeps the trigger of a routine that is opened and saved unchanged: %j', (trigger, shown) => {
  // Goes from trigger to form and back. A cron expression that the form can't offer as a choice
  // must survive as custom text, and an event type must not get lost.
  const form = routineForm({ name: 'A', instructions: 'B', trigger });
  expect(form).toMatchObject(shown);
  expect(readRoutineForm(form)).toMatchObject({ trigger });
});

test('limits the number and the length of keywords without cutting a character in half', () => {
  const twenty = Array.from({ length: 20 }, (_, index) => `${index}`);
  expect(addRoutineKeyword(twenty, 'one more')).toEqual(twenty);
  // The emoji takes two UTF-16 units, so the text has 65. Cutting it at 64 would leave half a
  // character, which is why the whole emoji goes and 63 letters remain.
  expect(addRoutineKeyword([], `${'a'.repeat(63)}😀`)).toEqual(['a'.repeat(63)]);
});

test.each([
  ['a', undefined],
  ['9-lives', undefined],
  ['-a', 'name'],
  ['client_x', 'name'],
  ['a'.repeat(65), 'name'],
])('accepts the skill name "%s", or returns the invalid field: %s', (name, wrong) => {
  const input = { name, title: 'T', description: 'D', instructions: 'I' };
  // The title is passed with spaces, yet the result must equal `input`, so this also checks
  // trimming for each valid name.
  expect(readSkillForm({ ...input, title: ' T ' })).toEqual(wrong ?? input);
  // A description of only spaces counts as empty. The name is valid here, so that it can't be the
  // field reported.
  expect(readSkillForm({ ...input, name: 'a', description: ' ' })).toBe('description');
});
