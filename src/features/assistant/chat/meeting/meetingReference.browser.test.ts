import { beforeAll, beforeEach, expect, test } from 'vitest';
import { service } from '#base/testing/service.ts';
import { useWorkspaceMeetingStore } from '#features/projects/workspaceMeetingStore.ts';
import { momentsApi } from '#models/moments/api.ts';
import { deleteMoment } from '#models/moments/momentChanges.ts';
import { isNotFoundError } from '#transport/failures/errors.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { buildMeetingReference } from './meetingReference.ts';

const meeting = { kind: 'recording', key: 'boat' } as const;
let momentId: number;

beforeAll(async () => storeTokens(await service.signIn()));

/** Attaches a recording of this device to a thread. The transcript is still in the store. */
beforeEach(async () => {
  ({ id: momentId } = await momentsApi.createMoment({ title: 'Boat' }));
  const segments = [{ id: 'line', text: 'Between us', translations: [] }];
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
  await momentsApi.deleteMoment(momentId);
  const sending = buildMeetingReference(meeting, 'Boat', new AbortController().signal);
  await expect(sending).rejects.toSatisfy(isNotFoundError);
});
