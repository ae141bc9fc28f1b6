/*
 * Checks how an activity in JSON becomes the record that the interface uses. The input is parsed
 * with the real schema before `mapUserActivity` runs, so the field names and enum numbers must
 * match that schema. `about` holds the fields without which an activity is rejected, and `stage`
 * adds a single milestone to it.
 */
import { expect, test } from 'vitest';
import { fromJson } from '#schema/runtime.ts';
import { GetMyActivityResponseSchema } from '#schema/vorlane/growth/v1/activity_pb.ts';
import { mapUserActivity } from './records.ts';

const read = (activity: object) =>
  mapUserActivity(fromJson(GetMyActivityResponseSchema, { activity }, { lenient: true }).activity);
/**
 * The version is above 2^53 - 1. If it passed through a number, it would be printed as
 * 1152921504606847000 and the last digits would be lost.
 */
const about = {
  campaignId: 'a',
  templateRef: { templateId: 't', version: '1152921504606846976' },
  name: 'A',
};
/**
 * `milestone` changes the definition of the milestone, while `more` sets the user's progress
 * beside it.
 */
const stage = (milestone: object, more: object = {}) =>
  read({
    ...about,
    milestones: [{ milestone: { milestoneId: 'm', name: 'M', ...milestone }, ...more }],
  }).milestones[0]!;

test('keeps all digits of the template version, and leaves out an empty cycle key', () => {
  expect(read({ ...about, cycleKey: '' })).toMatchObject({
    template_version: '1152921504606846976',
    cycle_key: undefined,
    status: 'unspecified',
  });
});

test('reads unknown conditions and actions of a milestone as "unspecified"', () => {
  expect(stage({ availability: { opensOnDay: 3 } }).milestone).toMatchObject({
    opens_on_day: 3,
    closes_after_day: undefined,
    completion: { kind: 'unspecified', target_count: 0, distinct_local_days: 0 },
  });
  // No action has the number 99. It becomes "unspecified" in its place, so the list keeps its
  // length and order.
  const moment = { actions: [1, 99, 2] };
  expect(stage({ completion: { targetCount: 2, moment } }).milestone.completion).toMatchObject({
    kind: 'moment',
    actions: ['any_valid', 'unspecified', 'text_note_created'],
  });
});

test.each([
  [{ ...about, templateRef: {} }, 'user activity is incomplete'],
  [{ ...about, milestones: [{}] }, 'activity milestone is incomplete'],
  [
    {
      ...about,
      milestones: [{ milestone: { milestoneId: 'm', name: 'M' }, grants: [{ grantId: 'g' }] }],
    },
    'activity grant is incomplete',
  ],
])('rejects %j', (activity, reason) => {
  expect(() => read(activity)).toThrow(reason);
});
