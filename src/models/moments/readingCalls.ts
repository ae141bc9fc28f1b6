/*
 * Fetches one moment together with chosen parts, and turns the parts that arrive as artifacts into
 * text. A single GET is parsed into the detail and the references to its transcript and live
 * summary. The two texts are then obtained in parallel and laid over the detail. A failed
 * transcript download is noted in the result, so that the rest of the moment can still be shown.
 */
import {
  ARTIFACT_DOWNLOAD_FAILED,
  fetchArtifactText,
  resolveArtifactText,
} from '#models/transcripts/artifacts.ts';
import { enumName, type WordOf } from '#schema/readers/enumWords.ts';
import {
  GetMomentResponseSchema,
  type MomentInclude as MomentIncludeEnum,
} from '#schema/vorlane/moment/v1/detail_pb.ts';
import { apiCall } from '#transport/calls/apiCall.ts';
import { maxRequestLanguages } from '#transport/calls/requestValues.ts';
import { type MomentDetail, parseMomentDetailResponse } from './momentDetail.ts';
import { withMomentRequestTrace } from './requestTraces.ts';

/** A part that can be loaded together with a moment. */
export type MomentInclude = WordOf<typeof MomentIncludeEnum>;

export async function getMoment(
  momentId: number,
  includes: readonly MomentInclude[] = [],
  languages: readonly string[] = [],
): Promise<MomentDetail> {
  // The part names are converted to the service's enum names. Languages beyond
  // `maxRequestLanguages` are dropped from the end, so callers should put the most important ones
  // first.
  const { detail, transcript, liveSummary } = await apiCall('GET', `/moments/${momentId}`, {
    query: [
      ...includes.map((part) => ['includes', enumName('MOMENT_INCLUDE', part)] as const),
      ...languages
        .slice(0, maxRequestLanguages)
        .map((language) => ['languages', language] as const),
    ],
    shared: true,
    reply: GetMomentResponseSchema,
    read: parseMomentDetailResponse,
  });
  // If the detail already holds a snapshot, the separate live summary isn't resolved, even when it
  // was requested.
  const wantsLiveSummary = includes.includes('live_summary') && !detail.live_summary_snapshot;
  const [text, liveText] = await Promise.all([
    includes.includes('transcript') ? fetchArtifactText(transcript) : detail.transcript_text,
    wantsLiveSummary ? resolveArtifactText(liveSummary) : detail.live_summary_markdown,
  ]);
  // The detail must be spread first, because the values after it replace its own.
  return {
    ...detail,
    moment: withMomentRequestTrace(detail.moment),
    ...(text === ARTIFACT_DOWNLOAD_FAILED
      ? { transcript_text: null, transcript_load_failed: true }
      : { transcript_text: text }),
    live_summary_markdown: liveText,
  };
}
