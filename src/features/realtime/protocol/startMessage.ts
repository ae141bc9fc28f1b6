/*
 * Builds the message that opens a socket from the channel, the recorder store and the options of
 * the current take. A recording with a kept start reuses it as the base; otherwise the options are
 * chosen afresh from the state at that moment. The fields that belong to this one socket are laid
 * over the base last. For a managed recording, the finished message is then passed on to be
 * remembered, which is how a later socket can repeat it.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import type { RealtimeClientMessage } from '#features/continuity/messages.ts';
import { rememberStart, startOptionsOf } from '#features/continuity/startOptions.ts';
import { currentTake } from '#features/recorderState/currentTake.ts';
import { realtimeOutputLanguages } from '#features/recorderState/outputLanguages.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { realtimeTranscriptionOptions } from '#features/recorderState/transcriptionMode.ts';
import type { RecordingIdentity } from '#models/moments/recordingIdentity.ts';
import { type SummaryDetailLevel, summaryDetailLevelToEnum } from '#models/summary/detailLevel.ts';
import { create } from '#schema/runtime.ts';
import {
  type RealtimeTranscribeClientMessage,
  RealtimeTranscribeClientMessageSchema,
  type RealtimeTranscribeSummaryOptionsSchema,
  TranscribeMessageType,
} from '#schema/vorlane/recording/v1/socket_pb.ts';
import { dateTextToTimestamp } from '#transport/calls/requestValues.ts';
import { channel } from '../channel/channel.ts';

function realtimeTranscriptTranslation(
  isTranslated: boolean,
  languages: readonly string[],
  extraLanguage = '',
): RealtimeClientMessage {
  const outputLanguages = realtimeOutputLanguages(languages, extraLanguage);
  // Translation needs both the permission and at least one language: with isTranslated true and an
  // empty list, the flag is still false. The list is returned even when the flag is false, because
  // the summary uses it too.
  return { translateTranscript: isTranslated && outputLanguages.length > 0, outputLanguages };
}

const realtimeSummaryStartOptions = (
  detailLevel: SummaryDetailLevel,
  outputLanguages: readonly string[] = [],
): MessageInitShape<typeof RealtimeTranscribeSummaryOptionsSchema> => ({
  options: {
    detailLevel: summaryDetailLevelToEnum(detailLevel),
    outputLanguages: [...outputLanguages],
  },
  liveSummary: { enabled: true, blocks: true },
});

/** Returns the options for the moment that the session creates, and the position of the session in the recording. */
function realtimeMomentStartOptions(
  identity?: RecordingIdentity,
  audioOffsetMs?: number,
): RealtimeClientMessage {
  // Without an identity, no idempotency key, time or offset is sent, and the summary is left out
  // as well.
  if (!identity) return { title: '', managedMoment: false };
  // BigInt throws on a fraction, so the offset is rounded first: 1234.6 becomes 1235n. An offset
  // of 0 is sent as 0n, and only undefined leaves the field unset.
  return {
    title: identity.title,
    managedMoment: true,
    managedMomentIdempotencyKey: identity.idempotencyKey,
    managedMomentOccurredAt: dateTextToTimestamp(identity.occurredAt),
    managedMomentTimeZone: identity.timeZone,
    recordingAudioOffsetMs:
      audioOffsetMs === undefined ? undefined : BigInt(Math.round(audioOffsetMs)),
  };
}

function chosenOptions(): RealtimeClientMessage {
  const { identity, conference } = channel.session;
  const { transcriptionMode, transcriptOutputLanguages, transcriptLanguage } =
    useRecorderStore.getState();
  // The defaults also apply when there is no current take.
  const { canTranslateTranscript = false, summaryDetailLevel = 'standard' } =
    currentTake()?.options ?? {};
  // A conference may translate whatever the take says, and it adds no extra language of its own.
  const translation = realtimeTranscriptTranslation(
    conference !== undefined || canTranslateTranscript,
    transcriptOutputLanguages,
    conference ? '' : transcriptLanguage,
  );
  return {
    transcriptionMode: realtimeTranscriptionOptions(transcriptionMode),
    ...translation,
    ...realtimeMomentStartOptions(identity, channel.counters.audioOffsetMs),
    summary:
      identity && realtimeSummaryStartOptions(summaryDetailLevel, translation.outputLanguages),
  };
}

/** After this time without speech, the service pauses the recording, because the user may have forgotten it. */
const silenceTimeoutSeconds = 120;

/** Returns the options for the first socket of a recording. */
function firstStart(): RealtimeClientMessage {
  const { managed, session, sampleRate } = channel;
  // Only a managed recording gets this policy; for others the spread below adds nothing.
  const silencePolicy = session.conference
    ? { enabled: false }
    : { enabled: true, timeoutSeconds: silenceTimeoutSeconds };
  return {
    sampleRate: Math.round(sampleRate),
    channels: 1,
    encoding: 'pcm_s16le',
    ...chosenOptions(),
    ...(managed && { silencePolicy }),
  };
}

/**
 * Returns the START message, the first message on every socket. In a managed recording, each socket repeats the options
 * of the first one.
 */
export function buildRealtimeStartMessage(): RealtimeTranscribeClientMessage {
  const { managed, session } = channel;
  // The order of the spreads matters, because later fields win. Stored options override the base,
  // and the type, ids and sequences override both, so that a repeated start can't bring back an
  // old position.
  const start: RealtimeTranscribeClientMessage = {
    ...(managed?.kept.start ?? create(RealtimeTranscribeClientMessageSchema, firstStart())),
    ...(managed && startOptionsOf(managed)),
    type: TranscribeMessageType.START,
    sessionId: managed?.id ?? session.id,
    sequence: 0n,
    afterSequence: session.serverSequence,
  };
  if (managed) rememberStart(managed, start);
  return start;
}
