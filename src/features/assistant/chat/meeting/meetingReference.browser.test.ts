/*
 * Runs against a test service to check what becomes of a recording's transcript when its moment is
 * deleted or has no speech, and when a turn is planned. Before each test, the store gets an ended
 * recording that is linked to a newly created moment and attached to one thread. A second thread
 * holds an unrelated moment, which must survive the deletion.
 */
import { beforeAll, beforeEach, expect, test } from 'vitest';
import { service } from '#base/testing/service.ts';
import { useWorkspaceMeetingStore } from '#features/projects/workspaceMeetingStore.ts';
import { momentsApi } from '#models/moments/api.ts';
import { deleteMoment } from '#models/moments/momentChanges.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { planTurn } from '../send/planTurn.ts';
import { newChatThread } from '../threads/thread.ts';
import { buildMeetingReference } from './meetingReference.ts';

const meeting = { kind: 'recording', key: 'boat' } as const;
let momentId: number;

beforeAll(async () => storeTokens(await service.signIn()));

/** Attaches a recording of this device to a thread. The transcript is still in the store. */
beforeEach(async () => {
  ({ id: momentId } = await momentsApi.createMoment({ title: 'Boat' }));
  const segments = [{ id: 'line', text: 'Between us', translations: [] }];
  // The phase matters: while a recording is still running, `buildMeetingReference` doesn't ask the
  // service for the moment.
  const ended = { phase: 'ended', startedAt: 0, elapsed: 9 } as const;
  useWorkspaceMeetingStore.setState({
    recordings: { boat: { key: 'boat', momentId, segments, ...ended } },
    meetingsByThread: { thread: meeting, other: { kind: 'moment', id: momentId + 1, title: '' } },
  });
});

test('removes a deleted recording from its thread, and the transcript from the store', async () => {
  await deleteMoment(momentId);
  const { recordings, meetingsByThread } = useWorkspaceMeetingStore.getState();
  expect(recordings).toEqual({});
  expect(Object.keys(meetingsByThread)).toEqual(['other']);
});

test('does not send the transcript of a recording that was deleted on another device', async () => {
  // Calling the API directly leaves the recording in this device's store, so there is still a
  // transcript that could be sent by mistake.
  await momentsApi.deleteMoment(momentId);
  const sending = buildMeetingReference(meeting, 'Boat', new AbortController().signal);
  await expect(sending).rejects.toSatisfy(isNotFoundError);
});

test('leaves out a recording in which nobody has spoken', async () => {
  const { moments } = await momentsApi.listMoments();
  const silent = moments.find(({ title }) => title === 'Car park')!;
  const { recordings } = useWorkspaceMeetingStore.getState();
  // Points the local recording at a moment that failed for lack of speech. Without segments there
  // is no snapshot either, so the result is undefined instead of a `MeetingNotReadyError`.
  const boat = { ...recordings.boat!, momentId: silent.id };
  const build = () => buildMeetingReference(meeting, 'Boat', new AbortController().signal);
  useWorkspaceMeetingStore.setState({ recordings: { boat: { ...boat, segments: [] } } });
  expect(await build()).toBeUndefined();
  // The live transcript may have words that the service has lost.
  useWorkspaceMeetingStore.setState({ recordings: { boat } });
  // With the segment back, the snapshot is uploaded as a text file, although the service found no
  // speech.
  expect(await build()).toMatchObject({ content: { type: 'file' } });
});

test('sends a suggested question without the meeting of its thread', () => {
  const thread = { ...newChatThread(), key: 'thread' };
  // The thread's key matches the entry in `meetingsByThread`, so the only difference between the
  // two plans is the starter id.
  const plan = (starterId?: string) => planTurn(thread, 'What is open?', { starterId }, 'thread');
  expect(plan().meeting?.reference).toEqual(meeting);
  expect(plan('starter').meeting).toBeUndefined();
});
