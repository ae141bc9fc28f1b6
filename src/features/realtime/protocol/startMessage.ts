import { currentTake } from '#features/recorder/currentTake.ts';
import { realtimeTranscriptionOptions } from '#features/recorder/transcriptionMode.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { create } from '#schema/runtime.ts';
import {
  type RealtimeTranscribeClientMessage,
  RealtimeTranscribeClientMessageSchema,
  TranscribeMessageType,
} from '#schema/vorlane/recording/v1/socket_pb.ts';
import { channel } from '../channel/channel.ts';
import type { RealtimeClientMessage } from '#features/continuity/messages.ts';
import {
  realtimeMomentStartOptions,
  realtimeSummaryStartOptions,
  realtimeTranscriptTranslation,
} from './startOptions.ts';

/** After so many seconds without a voice the service pauses a recording that somebody forgot. */
const silenceTimeoutSeconds = 120;

/** What the user has chosen for the recording. */
function chosenOptions(): RealtimeClientMessage {
  const { identity, conference } = channel.session;
  const { transcriptionMode, transcriptOutputLanguages, transcriptLanguage } =
    useRecorderStore.getState();
  const { canTranslateTranscript = false, summaryDetailLevel = 'standard' } =
    currentTake()?.options ?? {};
  const translation = realtimeTranscriptTranslation(
    conference !== undefined || canTranslateTranscript,
    transcriptOutputLanguages,
    conference ? '' : transcriptLanguage,
  );
  return {
    transcriptionMode: realtimeTranscriptionOptions(transcriptionMode),
    ...translation,
    ...realtimeMomentStartOptions(identity, true, channel.counters.audioOffsetMs),
    summary:
      identity && realtimeSummaryStartOptions(summaryDetailLevel, translation.outputLanguages),
  };
}

/** What the first socket of a recording begins with. */
function firstStart(): RealtimeClientMessage {
  const { continuity, session, sampleRate } = channel;
  const silencePolicy = session.conference
    ? { enabled: false }
    : { enabled: true, timeoutSeconds: silenceTimeoutSeconds };
  return {
    sampleRate: Math.round(sampleRate),
    channels: 1,
    encoding: 'pcm_s16le',
    ...chosenOptions(),
    ...(continuity && { silencePolicy }),
  };
}

/**
 * The first message on every socket of the running session. All sockets of a managed recording repeat what its first one
 * said, whatever the user has chosen since.
 */
export function buildRealtimeStartMessage(): RealtimeTranscribeClientMessage {
  const { continuity, session } = channel;
  const start: RealtimeTranscribeClientMessage = {
    ...(continuity?.retainedStart ?? create(RealtimeTranscribeClientMessageSchema, firstStart())),
    ...continuity?.startOptions(),
    type: TranscribeMessageType.START,
    sessionId: continuity?.id ?? session.id,
    sequence: 0n,
    afterSequence: session.serverSequence,
  };
  continuity?.rememberStart(start);
  return start;
}
