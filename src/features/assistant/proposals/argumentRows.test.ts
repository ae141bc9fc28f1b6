/*
 * Checks which rows proposalArgumentRows returns for typical tools, including fields that an
 * update clears without naming them. Each case gives a tool, its arguments and the expected values
 * by path.
 */
import type { JsonObject } from '@bufbuild/protobuf';
import { expect, test } from 'vitest';
import { t } from '#i18n/texts.ts';
import { proposalArgumentRows } from './argumentRows.ts';

/**
 * Taken from the same texts as the code under test, so the cases hold in whichever language is
 * active.
 */
const cleared = t('proposalPreview.empty');

// The first case creates something, so its empty notes give no row, whereas an update would list
// them as cleared. Its id and idempotency key are hidden.
test.each<[string, JsonObject, Record<string, string>]>([
  [
    'create_user_todo',
    { todo_id: '7', idempotency: { key: 'a' }, notes: '', content: { title: 'Call Agnes' } },
    { 'content.title': 'Call Agnes' },
  ],
  // This update replaces the whole to-do, so a missing due date is cleared.
  [
    'vorlane_update_user_todo',
    { content: { notes: 'Soon', title: 'Call' }, status: 'USER_TODO_STATUS_COMPLETED' },
    {
      'content.title': 'Call',
      'content.notes': 'Soon',
      status: t('labels.taskStatus.completed'),
      'content.dueAt': cleared,
    },
  ],
  [
    'update_user_todo',
    { content: { title: 'Call', due_at: null } },
    { 'content.title': 'Call', 'content.dueAt': cleared },
  ],
  [
    'update_profile_goal',
    { title: 'Run', update_mask: 'title, progress_unit,goal_id' },
    { title: 'Run', progressUnit: cleared },
  ],
  ['update_profile_goal', { title: 'Run' }, { title: 'Run', dueAt: cleared }],
  // The mask names a field inside `content`. The field has a value there, so it isn't cleared.
  [
    'update_moment',
    { content: { title: 'Tides' }, updateMask: 'content.title' },
    { 'content.title': 'Tides' },
  ],
  [
    'create_schedule_event',
    { reminders: [{ remind_at: 'soon' }, { remind_at: 'later' }], aliases: ['a', true] },
    {
      'reminders.0.remindAt': 'soon',
      'reminders.1.remindAt': 'later',
      aliases: `a · ${t('proposalPreview.yes')}`,
    },
  ],
  ['feishu_send_message', { identity: 'BOT', content: 'Hello' }, { content: 'Hello' }],
])('lists all fields that %s would set or clear', (tool, values, shown) => {
  // Comparing entries instead of objects also checks the order: the expected objects keep the
  // order in which their keys are written.
  const rows = proposalArgumentRows(values, tool);
  expect(rows.map(({ path, value }) => [path, value])).toEqual(Object.entries(shown));
});
