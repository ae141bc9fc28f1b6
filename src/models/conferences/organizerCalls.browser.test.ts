/*
 * Runs the organizer's calls against a scripted service. The tests cover input that must be
 * refused before a request is sent, responses that must not lead to a broadcast, and the polling
 * and cancelling of a generated description. They script the answers they need and inspect the
 * recorded requests, so the service is reset before each test.
 */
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
  [
    'a changed session without an etag',
    'staleEtag',
    () => programmeApi.updateConferenceSession(1, 2, session, ''),
  ],
  ['a deletion without an etag', 'staleEtag', () => programmeApi.deleteConferenceSession(1, 2, '')],
  [
    'a publication without an etag',
    'staleEtag',
    () => programmeApi.publishConferenceSession(1, 2, true, ''),
  ],
  [
    'a changed venue without an etag',
    'staleEtag',
    () => programmeApi.updateConferenceVenue(1, 2, venue, ''),
  ],
  [
    'a session without a valid start time',
    'startTimeRequired',
    () => programmeApi.createConferenceSession(1, soon, 'key'),
  ],
] as const)('does not send %s', async (_, reason, call) => {
  await expect(call()).rejects.toThrow(t(`conference.manage.${reason}`));
  // The error alone wouldn't show that the check came first. The empty list proves that no request
  // left.
  expect(await calls()).toEqual([]);
});

// The cases are a missing sequence, an id of 0, and 9007199254740993, which is 2^53 + 1. A number
// can't hold that last id exactly: it would turn into 9007199254740992.
test.each([
  [{ broadcastId: '3' }, 'prepared conference broadcast is incomplete'],
  [{ broadcastId: '0', sequence: 1 }, 'prepared conference broadcast is incomplete'],
  [{ broadcastId: '9007199254740993', sequence: 1 }, 'conference replay broadcast_id is invalid'],
])('refuses to broadcast after the response %j', async (body, problem) => {
  await service.script('POST *broadcasts:prepare', { body });
  await expect(organizerBroadcastApi.prepareConferenceBroadcast(1, 2, 'key')).rejects.toThrow(
    problem,
  );
});

const wish = { instructions: 'a', current_markdown: '', conference_context: '', language: 'en' };
const job = { jobId: 'j 1', status: 'CONFERENCE_MARKDOWN_JOB_STATUS_RUNNING' };
const address = 'GET /organizer/conference-markdown-jobs/j%201';

test('waits until the generated description has text, and cancels the job if the caller aborts', async () => {
  const completed = { ...job, status: 'CONFERENCE_MARKDOWN_JOB_STATUS_COMPLETED' };
  // The test generates twice, so the start request needs an answer both times.
  await service.script('POST *markdown-jobs', { body: { job } }, 2);
  // The first poll reports a completed job without a result, which must not end the wait. The
  // second poll brings the text.
  await service.script(address, { body: completed });
  await service.script(address, { body: { ...completed, result: { markdown: 'Words' } } });
  expect(await conferenceEditingApi.generateConferenceMarkdown(1, wish)).toBe('Words');

  const control = new AbortController();
  const given = conferenceEditingApi.generateConferenceMarkdown(1, wish, {
    signal: control.signal,
  });
  // The first generation made three requests: the start and two polls. The fourth is the start of
  // the second generation.
  await expect.poll(calls).toHaveLength(4);
  // The delay lets the answer to the start request arrive. Without a job id, the abort would not
  // lead to a cancel request.
  setTimeout(() => control.abort(new Error('given up')), 300);
  await expect(given).rejects.toThrow('given up');
  // The cancel request isn't awaited by the call, so it can arrive after the rejection.
  await expect
    .poll(async () => (await calls()).at(-1))
    .toBe(address.replace('GET', 'POST') + ':cancel');
});
