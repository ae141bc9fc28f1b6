/*
 * Checks how the START message is built from the shared channel and the recorder store, for a
 * plain session, a reconnecting managed recording and a conference. Each test changes that shared
 * state first and then builds the message.
 */
import { beforeEach, expect, test } from 'vitest';
import { writeRecorder } from '#features/recorderState/recorderStore.ts';
import { TranscriptionMode } from '#schema/vorlane/recording/v1/context_pb.ts';
import { channel, resetChannel } from '../channel/channel.ts';
import { newTestRecording } from '#features/continuity/testDevice.ts';
import { buildRealtimeStartMessage } from './startMessage.ts';
import { grant } from '#features/continuity/steps/attach.ts';

const identity = {
  title: 'Planning',
  occurredAt: '2026-03-05T09:00:00.000Z',
  timeZone: 'Europe/Berlin',
  idempotencyKey: 'planning',
};

beforeEach(() => {
  // The channel outlives a single test, so without this a managed recording or conference would
  // leak into the next one.
  resetChannel();
  Object.assign(channel.session, { id: 'session', identity });
  // A fraction on purpose: the message carries a bigint, and `BigInt` throws on 1200.4, so the
  // offset has to be rounded to 1200n.
  channel.counters.audioOffsetMs = 1200.4;
  writeRecorder({
    transcriptionMode: 'diarized',
    transcriptOutputLanguages: ['fr'],
    transcriptLanguage: 'de',
  });
});

test('sends the data for the moment, and the position of the session in the recording', () => {
  expect(buildRealtimeStartMessage()).toMatchObject({
    sessionId: 'session',
    managedMoment: true,
    managedMomentIdempotencyKey: 'planning',
    recordingAudioOffsetMs: 1200n,
    outputLanguages: ['fr', 'de'],
    translateTranscript: false,
  });
});

test('repeats the first START on every connection of a managed recording', () => {
  const managed = newTestRecording();
  channel.managed = managed;
  const first = buildRealtimeStartMessage();
  expect(first.silencePolicy).toMatchObject({ enabled: true, timeoutSeconds: 120 });
  // These later settings must not show in the next message, which keeps the first mode and
  // languages. Only the position and the generation move on, to 7n and 3n.
  writeRecorder({ transcriptionMode: 'multilingual', transcriptOutputLanguages: [] });
  channel.session.serverSequence = 7n;
  grant(managed, 3n);
  const next = buildRealtimeStartMessage();
  expect(next).toMatchObject({
    transcriptionMode: TranscriptionMode.DIARIZED,
    outputLanguages: ['fr', 'de'],
    afterSequence: 7n,
    recordingContext: { generation: 3n, resume: true },
  });
});

// Unlike in the first test, the transcript language 'de' is not added to the output languages.
test('never pauses a conference because of silence, and translates it only into its own languages', () => {
  channel.session.conference = { ownerId: 1, target: {} as never };
  channel.managed = newTestRecording();
  expect(buildRealtimeStartMessage()).toMatchObject({
    silencePolicy: { enabled: false },
    outputLanguages: ['fr'],
    translateTranscript: true,
  });
});
