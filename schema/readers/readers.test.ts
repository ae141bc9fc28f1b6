/*
 * Checks that messages read from JSON become the records of the client, and that incomplete input
 * is either refused or gives undefined.
 */
import { expect, test } from 'vitest';
import { UserAnnouncementSchema } from '#schema/vorlane/operations/v1/announcement_pb.ts';
import { RealtimeRecordingSnapshotSchema } from '#schema/vorlane/recording/v1/state_pb.ts';
import { fromJson } from '../runtime.ts';
import { mapUserAnnouncement } from './announcement.ts';
import { mapActiveRecordingState } from './recordingState.ts';

const announcement = {
  announcementId: 'a1',
  title: 'New',
  body: 'Text',
  publishedAt: '2026-03-01T08:00:00Z',
  targetPlatforms: [1, 0, 2],
};
const read = (changes: object) =>
  mapUserAnnouncement(
    fromJson(UserAnnouncementSchema, { announcement: { ...announcement, ...changes } }),
  );

test('reads an announcement, leaving out what is empty', () => {
  // The trip through JSON text removes members that are undefined, as sending or storing the
  // record would.
  expect(JSON.parse(JSON.stringify(read({})))).toEqual({
    announcement_id: 'a1',
    title: 'New',
    body: 'Text',
    priority: 'normal',
    platforms: ['web', 'ios'],
    published_at: '2026-03-01T08:00:00.000Z',
    read: false,
  });
});

test.each(['announcementId', 'title', 'body', 'publishedAt'])(
  'refuses an announcement without its %s',
  (member) => {
    // `fromJson` treats undefined like null and drops the key, so the message is read as if the
    // member had not been sent.
    expect(() => read({ [member]: undefined })).toThrow('announcement fields are required');
  },
);

// State 0 is unspecified and 9 has no name, so neither gives a word. The last case lacks a
// recording and therefore an id.
test.each([
  [
    { state: 3, recording: { recordingId: 'r1' }, stateRevision: '7' },
    { id: 'r1', state: 'paused', revision: '7' },
  ],
  [{ state: 0, recording: { recordingId: 'r1' } }, undefined],
  [{ state: 9, recording: { recordingId: 'r1' } }, undefined],
  [{ state: 1 }, undefined],
])('reads the state of a recording: %j', (json, record) => {
  expect(mapActiveRecordingState(fromJson(RealtimeRecordingSnapshotSchema, json))).toEqual(record);
});
