/*
 * Checks that a draft takes its initial choices either from the session or from the defaults,
 * never from a mixture of both.
 */
import { expect, test } from 'vitest';
import { parseConferenceSession } from '#models/conferences/session.ts';
import { create } from '#schema/runtime.ts';
import { ConferenceSessionSchema } from '#schema/vorlane/conference/v1/session_pb.ts';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { draftOf } from './sessionForm.ts';

test('uses the time zone of the conference and the selected venue only for a new session', () => {
  const message = create(ConferenceSessionSchema, {
    sessionId: 4n,
    title: 'Knots',
    startsAt: timestampNow(),
    etag: '1',
  });
  const first = { time_zone: 'Asia/Tokyo', venue_id: 2 };
  // The session has no time zone or venue, and these gaps must not be filled with Tokyo and venue
  // 2.
  const known = draftOf(parseConferenceSession(message), first);
  expect(known).toMatchObject({ time_zone: '', venue_id: undefined });
  expect(draftOf(undefined, first)).toMatchObject(first);
});
