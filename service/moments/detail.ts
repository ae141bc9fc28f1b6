/*
 * Answers a request for one moment with its stored detail and the parts that the request's
 * includes name. The document, its translations, the transcript and the live summary are looked up
 * first, and the recording is awaited only when requested. A missing transcript or recording
 * doesn't fail the call but adds a code to the warnings. Short texts travel inside the response as
 * UTF-8 files.
 */
import type { TranscriptSegment } from '#schema/agent/summary/v1/transcript_pb.ts';
import {
  GetMomentRequestSchema,
  GetMomentResponseSchema,
  MomentInclude,
} from '#schema/vorlane/moment/v1/detail_pb.ts';
import { MomentStatus } from '#schema/vorlane/moment/v1/moment_pb.ts';
import { documentIdOf, runIdOf } from '../collections.ts';
import type { ServiceContext } from '../controller.ts';
import { read, reply } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { visibleMoment } from '../projects/momentAccess.ts';
import { summaryInMarkdown } from '../summary/liveSummary.ts';
import { translationKey } from '../summary/results.ts';
import { recordingsAmong } from '../upload/recording.ts';
import { recordingOf } from './playback.ts';
import { lacksLiveAudio, transcriptToRead } from './recordingDevice.ts';

/**
 * The size counts encoded bytes, not characters, so "é" counts as 2. TextEncoder writes only
 * UTF-8, which is why the charset is fixed here and callers pass the bare type.
 */
function textFile(text: string, contentType = 'text/plain') {
  const value = new TextEncoder().encode(text);
  return {
    location: { case: 'inlineContent' as const, value },
    contentType: `${contentType}; charset=utf-8`,
    sizeBytes: BigInt(value.length),
  };
}

/** Returns the transcript as a text file. Each segment has one line, which begins with the name of the speaker. */
export function transcriptFile(segments: TranscriptSegment[]) {
  const lines = segments.map(({ speaker, text }) =>
    speaker ? `${speaker.displayName}: ${text}` : text,
  );
  return textFile(lines.join('\n'));
}

/**
 * Returns the summary that was written during the recording, as Markdown and as blocks. Returns an empty object if
 * there is none.
 */
function summedUpLive({ runEvents }: ServiceContext, uid: number, runId: string) {
  // Without a summary for this run, both names are undefined and the next check returns the empty
  // object.
  const { change, revision } = runEvents.summaryOf(uid, runId) ?? {};
  // Callers destructure the result, so an empty object leaves both parts undefined. A change of
  // another kind, or one without upserts, counts as no summary.
  if (change?.case !== 'blocks' || change.value.upserts.length === 0) return {};
  const markdownFallback = summaryInMarkdown(change.value);
  return {
    liveSummary: textFile(markdownFallback, 'text/markdown'),
    liveSummarySnapshot: { contentRevision: revision, blocks: change.value, markdownFallback },
  };
}

/** Returns a moment with the requested parts, as far as they exist. */
export async function readMoment(context: ServiceContext, call: ApiRequest) {
  const { collections } = context;
  const { uid, params } = call;
  const { includes, languages } = read(GetMomentRequestSchema, call);
  const detail = collections.moments.get(uid, params.id!);
  const { id, status } = detail.moment!;
  const documentId = documentIdOf(id);
  const document = collections.documents.find(uid, documentId);
  // Languages without a translation are dropped, and the rest keep the requested order. If "de"
  // and "fr" are requested and only "fr" exists, the list has one document.
  const documents = languages.flatMap(
    (language) => collections.documents.find(uid, translationKey(documentId, language)) ?? [],
  );
  const transcript = transcriptToRead(context, uid, id);

  const wants = (part: MomentInclude) => includes.includes(part);
  const isProcessed = status === MomentStatus.DONE || status === MomentStatus.FAILED;
  // This can join or write audio files, so it runs only on request.
  const recording = wants(MomentInclude.RECORDING_URL)
    ? await recordingOf(context, call, detail)
    : undefined;
  // A failed moment counts as processed, so its missing transcript is reported as not applicable
  // rather than not ready.
  const missing = isProcessed ? 'VORLANE_INCLUDE_NOT_APPLICABLE' : 'VORLANE_INCLUDE_NOT_READY';
  const { liveSummary, liveSummarySnapshot } = summedUpLive(context, uid, runIdOf(id));
  // This warning doesn't depend on the includes. One recording among the sources is enough to
  // prevent it.
  const isAwaited =
    isProcessed &&
    lacksLiveAudio(context, uid, id) &&
    recordingsAmong(collections, uid, detail.sources).length === 0;
  const warnings = [
    ...(isAwaited ? ['VORLANE_RECORDING_INCOMPLETE'] : []),
    ...(wants(MomentInclude.TRANSCRIPT) && !transcript ? [missing] : []),
    ...(wants(MomentInclude.RECORDING_URL) && !recording ? ['VORLANE_RECORDING_UNAVAILABLE'] : []),
  ];
  // Spreading false or undefined adds no field, so parts that weren't requested stay out. Without
  // a document, the etag is an empty string.
  return reply(GetMomentResponseSchema, {
    detail: { ...detail, moment: visibleMoment(call, detail.moment!) },
    warnings: warnings.map((code) => ({ code })),
    ...(wants(MomentInclude.DOCUMENT) && {
      document,
      documents,
      documentEtag: String(document?.revision ?? ''),
    }),
    ...(wants(MomentInclude.TRANSCRIPT) &&
      transcript && { transcript: transcriptFile(transcript.segments) }),
    recording,
    ...(wants(MomentInclude.LIVE_SUMMARY) && { liveSummary }),
    ...(wants(MomentInclude.LIVE_SUMMARY_SNAPSHOT) && { liveSummarySnapshot }),
    ...(wants(MomentInclude.SPEAKER_MAP) && {
      speakerMap: collections.speakerMaps.find(uid, runIdOf(id)),
    }),
  });
}
