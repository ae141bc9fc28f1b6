/*
 * Runs `loadConferenceTargets` against a scripted service and checks which sessions it offers and
 * why it refuses others. The setup before each test holds one session for each case, and the tests
 * differ only in the session they request.
 */
import { service } from '#base/testing/service.ts';
import { beforeEach, expect, test } from 'vitest';
import { t } from '#i18n/texts.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { loadConferenceTargets, type RequestedSession } from './conferenceTargets.ts';

const hour = 3_600_000;
const at = (hours: number) => new Date(Date.now() + hours * hour).toISOString();

/**
 * By default, a session began an hour ago and ends in an hour, so it can be recorded now.
 */
const sessionOf = (sessionId: string, rest: object = {}) => ({
  sessionId,
  title: `Talk ${sessionId}`,
  status: 'CONFERENCE_SESSION_STATUS_SCHEDULED',
  published: true,
  startsAt: at(-1),
  endsAt: at(1),
  ...rest,
});
/**
 * The default request is for session 4, which already has minutes, so it is refused unless a test
 * changes a field.
 */
const request = (rest: Partial<RequestedSession> = {}): RequestedSession => ({
  slug: 'tides',
  sessionId: 4,
  isResume: false,
  isNewBroadcast: false,
  ...rest,
});

/** Signs in an organizer of one conference with several sessions. */
beforeEach(async () => {
  storeTokens(await service.signIn());
  await service.reset();
  const status = 'CONFERENCE_STATUS_PUBLISHED';
  const conference = { conferenceId: '7', slug: 'tides', name: 'Tides', status };
  // Sessions 5 and 2 can be recorded. Session 3 starts in two hours, 4 has minutes, 6 isn't
  // published and 8 has ended.
  const sessions = [
    sessionOf('5'),
    sessionOf('2'),
    sessionOf('3', { startsAt: at(2), endsAt: at(3) }),
    sessionOf('4', { hasMinutes: true, broadcastCount: 1 }),
    sessionOf('6', { published: false }),
    sessionOf('8', { status: 'CONFERENCE_SESSION_STATUS_ENDED' }),
  ];
  await service.script('GET */organizer/conferences', { body: { conferences: [conference] } });
  // The page token makes the loader ask for further sessions, and the next answer adds session 9.
  await service.script('GET */organizer/conferences/7', {
    body: { conference, sessions: { sessions, pageInfo: { nextPageToken: '6', hasMore: true } } },
  });
  await service.script('GET */organizer/conferences/7/sessions', {
    body: { sessions: { sessions: [sessionOf('9')] } },
  });
});

test('returns all sessions that can be recorded now, and the requested one for another broadcast', async () => {
  const { targets, requested } = await loadConferenceTargets(request({ isNewBroadcast: true }), 1);
  // The sessions that can be recorded are sorted to 2, 5, 9. Session 4 isn't among them, so it is
  // put in front. Its one earlier broadcast makes the new one number 2.
  expect(targets.map(({ session_id }) => session_id)).toEqual([4, 2, 5, 9]);
  expect(requested).toMatchObject({
    conference_name: 'Tides',
    new_broadcast: true,
    broadcast_sequence: 2,
  });
});

// Each row changes a single field of the default request. The last one keeps session 4 but doesn't
// ask for a new broadcast.
test.each([
  [{ slug: 'waves' }, 'conference.manage.notOrganizer'],
  [{ sessionId: 6 }, 'conference.record.publishFirst'],
  [{ sessionId: 8 }, 'conference.record.targetUnavailable'],
  [{ sessionId: 4 }, 'conference.record.alreadyHasMinutes'],
] as const)("throws the reason why %o can't be recorded", async (asked, reason) => {
  await expect(loadConferenceTargets(request(asked), 1)).rejects.toThrow(t(reason));
});
