/*
 * Turns the user's choices and the identity of a recording into the parts of a start request:
 * transcript translation, live summary and the moment to create. Each function depends on its
 * arguments alone and reads no shared state, so the caller decides which parts to combine. The
 * details of a moment are added only if the session is managed and an identity is known; otherwise
 * just the title and a false flag remain.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import type { RealtimeTranscribeSummaryOptionsSchema } from '#schema/vorlane/recording/v1/socket_pb.ts';
import { realtimeOutputLanguages } from '#features/recorder/outputLanguages.ts';
import type { RecordingIdentity } from '#records/moments/recordingIdentity.ts';
import { type SummaryDetailLevel, summaryDetailLevelToEnum } from '#records/summary/detailLevel.ts';
import { dateTextToTimestamp } from '#transport/calls/requestValues.ts';
import type { RealtimeClientMessage } from '#features/continuity/messages.ts';

/** The translations of the transcript that a session asks for. */
export function realtimeTranscriptTranslation(
  isTranslated: boolean,
  languages: readonly string[],
  extraLanguage = '',
): RealtimeClientMessage {
  const outputLanguages = realtimeOutputLanguages(languages, extraLanguage);
  // A request to translate counts only if a language is left to translate into: true with an empty
  // list gives false. The languages are returned in either case.
  return { translateTranscript: isTranslated && outputLanguages.length > 0, outputLanguages };
}

/** The live summary that a session asks for. */
export const realtimeSummaryStartOptions = (
  detailLevel: SummaryDetailLevel,
  outputLanguages: readonly string[] = [],
): MessageInitShape<typeof RealtimeTranscribeSummaryOptionsSchema> => ({
  options: {
    detailLevel: summaryDetailLevelToEnum(detailLevel),
    outputLanguages: [...outputLanguages],
  },
  liveSummary: { enabled: true, blocks: true },
});

/** The moment that a session creates, and where on the time line of the recording the session begins. */
export const realtimeMomentStartOptions = (
  identity: RecordingIdentity | undefined,
  isManaged: boolean,
  audioOffsetMs?: number,
): RealtimeClientMessage => ({
  title: identity?.title ?? '',
  managedMoment: isManaged && identity !== undefined,
  ...(isManaged &&
    identity && {
      managedMomentIdempotencyKey: identity.idempotencyKey,
      managedMomentOccurredAt: dateTextToTimestamp(identity.occurredAt),
      managedMomentTimeZone: identity.timeZone,
      recordingAudioOffsetMs:
        audioOffsetMs === undefined ? undefined : BigInt(Math.round(audioOffsetMs)),
    }),
});
