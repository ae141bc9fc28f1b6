/*
 * Checks, with requests to a started service, which past appointments still give reminders.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { TestClient } from '../testClient.ts';

const client = new TestClient();
beforeAll(() => client.start());
afterAll(() => client.stop());

const hoursAgo = (hours: number) => new Date(Date.now() - hours * 3_600_000).toISOString();

test('keeps reminders for a user who was away until the appointment has been over for four days', async () => {
  const { accessToken } = await client.signIn('new@example.com');
  const plan = (title: string, startAt: string, endAt?: string) => {
    const reminders = [{ remindAt: hoursAgo(100) }];
    return client.ask(
      'POST /schedules',
      { content: { title, startAt, endAt }, reminders },
      accessToken,
    );
  };
  // Four days are 96 hours. The dentist's appointment ended 97 hours ago, so it is dropped. The
  // fair began at the same time but ended only 95 hours ago, so it stays. The choir has no end, so
  // its start 95 hours ago counts.
  await plan('Dentist', hoursAgo(98), hoursAgo(97));
  await plan('Fair', hoursAgo(98), hoursAgo(95));
  await plan('Choir', hoursAgo(95));
  const { body } = await client.ask(
    `GET /schedule-reminders?through=${hoursAgo(0)}`,
    undefined,
    accessToken,
  );
  const titles = (body.reminders as { title: string }[]).map(({ title }) => title);
  expect(titles.toSorted()).toEqual(['Choir', 'Fair']);
});
