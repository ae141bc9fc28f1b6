import { beforeEach, expect, test } from 'vitest';
import { service } from '#base/testing/service.ts';
import { t } from '#i18n/texts.ts';
import { conferenceEditingApi, organizerBroadcastApi, programmeApi } from './api.ts';

beforeEach(() => service.reset());

const calls = async () => (await service.requests()).map(({ call }) => call);
const session = { title: 'Tides', starts_at: '2030-01-01T09:00:00Z' };

const venue = { slug: 'pier', name: 'Pier' };
const soon = { ...session, starts_at: 'soon' };

test.each([
  ['a change', 'staleEtag', () => programmeApi.updateConferenceSession(1, 2, session, '')],
  ['a deletion', 'staleEtag', () => programmeApi.deleteConferenceSession(1, 2, '')],
  ['a publication', 'staleEtag', () => programmeApi.publishConferenceSession(1, 2, true, '')],
  ['a change of a hall', 'staleEtag', () => programmeApi.updateConferenceVenue(1, 2, venue, '')],
  ['no time', 'startTimeRequired', () => programmeApi.createConferenceSession(1, soon, 'key')],
] as const)('%s without what it rests on is not sent', async (_, reason, call) => {
  await expect(call()).rejects.toThrow(t(`conference.manage.${reason}`));
  expect(await calls()).toEqual([]);
});

test.each([
  [{ broadcastId: '3' }, 'prepared conference broadcast is incomplete'],
  [{ broadcastId: '0', sequence: 1 }, 'prepared conference broadcast is incomplete'],
  [{ broadcastId: '9007199254740993', sequence: 1 }, 'conference replay broadcast_id is invalid'],
])('nobody broadcasts where the service answers %j', async (body, problem) => {
  await service.script('POST *broadcasts:prepare', { body });
  await expect(organizerBroadcastApi.prepareConferenceBroadcast(1, 2, 'key')).rejects.toThrow(
    problem,
  );
});

const wish = { instructions: 'a', current_markdown: '', conference_context: '', language: 'en' };
const job = { jobId: 'j 1', status: 'CONFERENCE_MARKDOWN_JOB_STATUS_RUNNING' };
const address = 'GET /organizer/conference-markdown-jobs/j%201';

test('a description is there once it has words, and nobody waits for one that was given up', async () => {
  const completed = { ...job, status: 'CONFERENCE_MARKDOWN_JOB_STATUS_COMPLETED' };
  await service.script('POST *markdown-jobs', { body: { job } }, 2);
  await service.script(address, { body: completed });
  await service.script(address, { body: { ...completed, result: { markdown: 'Words' } } });
  expect(await conferenceEditingApi.generateConferenceMarkdown(1, wish)).toBe('Words');

  const control = new AbortController();
  const given = conferenceEditingApi.generateConferenceMarkdown(1, wish, {
    signal: control.signal,
  });
  await expect.poll(calls).toHaveLength(4);
  setTimeout(() => control.abort(new Error('given up')), 300);
  await expect(given).rejects.toThrow('given up');
  await expect
    .poll(async () => (await calls()).at(-1))
    .toBe(address.replace('GET', 'POST') + ':cancel');
});
