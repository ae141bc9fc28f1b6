/*
 * Checks that leaving the record page hands a running recording to the assistant, but not one that
 * has ended. In both cases the thread that was open last is kept, because the recording has no
 * project.
 */
import { expect, test } from 'vitest';
import { useWorkspaceMeetingStore } from '#features/projects/workspaceMeetingStore.ts';
import { choosePendingMeeting } from './choosePendingMeeting.ts';

test.each([
  ['live', { kind: 'recording', key: 'talk' }],
  ['ended', undefined],
] as const)(
  'after a switch from a recording with the phase "%s" to a thread, the assistant refers to %j',
  (phase, meeting) => {
    const talk = { key: 'talk', momentId: 1, startedAt: 0, elapsed: 9, segments: [], phase };
    useWorkspaceMeetingStore.setState({ recordings: { talk }, currentKey: 'talk' });
    expect(choosePendingMeeting('/', '', '/chat/lathe')).toBe('/chat/lathe');
    expect(useWorkspaceMeetingStore.getState().pending?.meeting).toEqual(meeting);
    // The store outlives a row: without this, the second row would still find the meeting of the
    // first.
    useWorkspaceMeetingStore.setState({ pending: undefined });
  },
);
