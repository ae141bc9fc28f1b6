/*
 * Sends service messages through the handler and checks what the recorder store and the shared
 * channel hold afterwards. Both are module state, so they are reset before a test to a capturing
 * channel with the session id `session`, an audio offset of 2000 ms and an empty recording. The
 * steps within a test build on each other, so their order matters.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { MessageInitShape } from '@bufbuild/protobuf';
import { create } from '#schema/runtime.ts';
import { RealtimeTranscribeServerMessageSchema } from '#schema/vorlane/recording/v1/socket_pb.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import { RecordingState } from '#schema/vorlane/recording/v1/state_pb.ts';
import { TranscribeRevisionTarget } from '#schema/vorlane/recording/v1/transcribe_pb.ts';
import { emptyRecording } from '#features/recorderState/emptyRecorder.ts';
import { useRecorderStore, writeRecorder } from '#features/recorderState/recorderStore.ts';
import { channel, resetChannel } from '../channel/channel.ts';
import { newTestRecording } from '#features/continuity/testDevice.ts';
import { handleRealtimeServerMessage } from './handleServerMessage.ts';

type ServerEvent = MessageInitShape<typeof RealtimeTranscribeServerMessageSchema>['event'];

const tell = (event: ServerEvent) =>
  handleRealtimeServerMessage(create(RealtimeTranscribeServerMessageSchema, { event }));

const say = (payload: object, audioSegmentId = '') =>
  tell({ case: 'transcribe', value: { audioSegmentId, payload } as never });

const partial = (text: string, endMs: number, audioSegmentId?: string) =>
  say(
    { case: 'partial', value: { text, startMs: BigInt(endMs - 1000), endMs: BigInt(endMs) } },
    audioSegmentId,
  );

const segment = (segmentId: string, text: string, endMs = 0) =>
  say({ case: 'segment', value: { segmentId, text, startMs: 100n, endMs: BigInt(endMs) } });

/**
 * Puts the unfinished line last, so that one array shows the finished lines, their order and the
 * words still in progress.
 */
const shown = () => {
  const { segments, partialSegment } = useRecorderStore.getState();
  return [...segments, ...(partialSegment ? [partialSegment] : [])].map(({ text }) => text);
};

beforeEach(() => {
  resetChannel();
  channel.capturePhase = 'capturing';
  channel.session.id = 'session';
  channel.counters.audioOffsetMs = 2000;
  writeRecorder({ ...emptyRecording(), phase: 'recording' });
});

test('shows words while they are spoken, and keeps the finished sentences', () => {
  partial('Good', 5000);
  // Ends at 4000, before the 5000 already shown, so this late partial must not replace the newer
  // words.
  partial('Older', 4000);
  expect(shown()).toEqual(['Good']);
  // The partial covers 4000 to 5000. A segment that ends at 3900 leaves it in place, while the one
  // below that ends at 4200 takes it away.
  segment('1', 'Good morning', 3900);
  expect(shown()).toEqual(['Good morning', 'Good']);
  segment('2', 'everybody', 4200);
  expect(shown()).toEqual(['Good morning', 'everybody']);
  // The session id is put before the segment id, and the start is moved by the audio offset: 100 +
  // 2000 = 2100.
  expect(useRecorderStore.getState().segments[0]).toMatchObject({
    segment_id: 'session:1',
    start_ms: 2100,
  });
  partial('Half a sen', 6000, 'first');
  // The store has room for one partial. Both lines can be shown only if the first has moved to the
  // segments when words of another audio segment arrived.
  partial('Next', 7000, 'second');
  expect(shown()).toEqual(['Good morning', 'everybody', 'Half a sen', 'Next']);
});

test('ignores a revision for display in the transcript of a conference', () => {
  segment('1', 'Good mourning');
  const revise = (text: string) =>
    say({
      case: 'revision',
      value: {
        replaces: ['1'],
        segments: [{ segmentId: '1', text }],
        target: TranscribeRevisionTarget.DISPLAY,
      },
    });
  revise('Good morning');
  expect(shown()).toEqual(['Good morning']);
  // The same kind of revision was applied just before, so the conference alone makes the
  // difference.
  channel.session.conference = { ownerId: 1, target: {} as never };
  revise('Good evening');
  expect(shown()).toEqual(['Good morning']);
});

test('does not replace a growing summary with an empty one', () => {
  const summarise = (revision: bigint, fullMarkdown: string) =>
    tell({
      case: 'liveSummary',
      value: {
        sessionId: 'session',
        revision,
        change: { case: 'fullMarkdown', value: fullMarkdown },
      },
    });
  summarise(1n, 'We begin.');
  // The empty text of revision 2 leaves the old markdown, but marks the summary as out of step.
  // The full text of revision 3 then replaces it.
  summarise(2n, '');
  expect(useRecorderStore.getState().liveSummary).toMatchObject({
    markdown: 'We begin.',
    desynced: true,
  });
  summarise(3n, 'We go on.');
  expect(useRecorderStore.getState().liveSummary.markdown).toBe('We go on.');
});

test('replaces a session that ends during the recording, but not one that ends after it', () => {
  say({ case: 'completed', value: {} });
  const second = channel.session.id;
  expect(second).not.toBe('session');

  const audio = new Uint8Array(320);
  const heard = [40, 41, 42].map((number) => ({
    sequence: BigInt(number),
    audio,
    recordingStartMs: number * 1000,
  }));
  channel.recentAudio.replace(heard);
  const error = {
    code: 'MOMENT_REALTIME_SESSION_NOT_RESUMABLE',
    metadata: { expected_sequence: '41' },
  };
  // The service expects frame 41, so the new session queues frames 41 and 42 again and leaves out
  // 40.
  tell({ case: 'error', value: error });
  const third = channel.session.id;
  expect(third).not.toBe(second);
  expect(channel.queue.map(({ recordingStartMs }) => recordingStartMs)).toEqual([41_000, 42_000]);

  // After capture neither an error nor a completed session may open another session, so the id
  // stays that of the third.
  channel.capturePhase = 'draining';
  tell({ case: 'error', value: error });
  say({ case: 'completed', value: {} });
  expect(channel.session.id).toBe(third);
  expect(channel.isTerminal).toBe(true);
});

test('pauses and stops the recorder when the service does', () => {
  const pauseRecording = vi.fn();
  const stopRecording = vi.fn();
  // The handler calls the actions that it finds in the store, so replacing them there is enough to
  // observe the calls.
  writeRecorder({ pauseRecording, stopRecording });
  const managed = newTestRecording();
  channel.managed = managed;
  const recording = { recordingId: managed.id };
  const change = (stateRevision: bigint, state: RecordingState, more: object = {}) =>
    tell({ case: 'recordingState', value: { recording, stateRevision, state, ...more } });

  const pauseReason = RecordingPauseReason.SILENCE;
  change(2n, RecordingState.PAUSED, { pauseReason });
  expect(pauseRecording).toHaveBeenCalledWith(pauseReason);
  expect(useRecorderStore.getState().error).toBeTruthy();
  // Revision 1 is older than the 2 already received, so even a final state must have no effect.
  change(1n, RecordingState.STOPPED);
  expect(stopRecording).not.toHaveBeenCalled();
  // The stop receipt is enough to stop the recorder before the state becomes STOPPED, and its
  // operation id is kept as the stop request.
  change(3n, RecordingState.STOPPING, { stopReceipt: { operationId: 'stop' } });
  expect(stopRecording).toHaveBeenCalledWith('service');
  expect(useRecorderStore.getState().authoritativeStopRequestId).toBe('stop');
});
