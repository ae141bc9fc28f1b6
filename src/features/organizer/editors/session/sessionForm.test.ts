import { expect, test } from 'vitest';
import { parseConferenceSession } from '#records/conferences/session.ts';
import { create } from '#schema/runtime.ts';
import { ConferenceSessionSchema } from '#schema/vorlane/conference/v1/session_pb.ts';
import { timestampNow } from '@bufbuild/protobuf/wkt';
import { draftOf } from './sessionForm.ts';

test('only a new session begins in the hall that its organizer looks at', () => {
  const message = create(ConferenceSessionSchema, {
    sessionId: 4n,
    title: 'Knots',
    startsAt: timestampNow(),
    etag: '1',
  });
  expect(draftOf(parseConferenceSession(message), 2).venue_id).toBeUndefined();
  expect(draftOf(undefined, 2).venue_id).toBe(2);
});
