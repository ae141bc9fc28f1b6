import { abortableDelay } from '#base/abortable.ts';
import { markUserBlocking } from '#base/userBlocking.ts';
import { momentsApi } from '#models/moments/api.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { MomentInclude } from '#models/moments/readingCalls.ts';
import {
  cachedSummaryCapabilities,
  loadSummaryCapabilities,
} from '#models/summary/capabilities/loadSummaryCapabilities.ts';
import type { SummaryCapabilities } from '#models/summary/capabilities/summaryCapabilities.ts';
import type { EditableTranscript } from '#models/transcripts/editableTranscript.ts';
import { attachTranscript, readTranscript } from '#models/transcripts/withMomentTranscript.ts';

const liveIncludes = (capabilities?: SummaryCapabilities | null): MomentInclude[] => {
  if (!capabilities?.live_summary_supported) return [];
  return capabilities.live_summary_blocks_supported
    ? ['live_summary', 'live_summary_snapshot']
    : ['live_summary'];
};

const readWith = (parts: MomentInclude[], momentId: number): Promise<MomentDetail> =>
  momentsApi.getMoment(momentId, ['document', 'recording_url', 'speaker_map', ...parts]);

/** Loads a moment with all its parts. */
export async function readDetail(momentId: number): Promise<MomentDetail> {
  const live = liveIncludes(await loadSummaryCapabilities());
  const [detail, transcript] = await Promise.all([
    readWith(['transcript', ...live], momentId),
    readTranscript(momentId),
  ]);
  return attachTranscript(detail, transcript);
}

/** Loads a moment that is still being processed. Its transcript is loaded again only if the transcript has changed. */
export async function readDetailAgain(
  momentId: number,
  getKnown: () => MomentDetail | undefined,
): Promise<MomentDetail> {
  const before = getKnown()?.editable_transcript;
  // The transcript of an interrupted recording has revision 0 and may still grow.
  if (!before?.segments.length || before.revision === 0) return readDetail(momentId);
  const detail = await readWith(liveIncludes(await loadSummaryCapabilities()), momentId);
  // Get the transcript again, because the speakers may have been renamed during the request.
  const { editable_transcript: transcript, transcript_text = null } = getKnown() ?? {};
  if (!transcript || detail.moment.transcript_revision > transcript.revision)
    return readDetail(momentId);
  return attachTranscript({ ...detail, transcript_text }, transcript);
}

/** Adds the live summary. If the request fails, the moment is shown without it. */
async function withLiveSummary(
  detail: MomentDetail,
  parts: MomentInclude[],
): Promise<MomentDetail> {
  const { id, summary_run_id } = detail.moment;
  const live = await momentsApi.getMoment(id, [...parts, 'speaker_map']).catch(() => undefined);
  if (!live || live.moment.summary_run_id !== summary_run_id) return detail;
  return {
    ...detail,
    live_summary_markdown: live.live_summary_markdown ?? detail.live_summary_markdown,
    live_summary_snapshot: live.live_summary_snapshot ?? detail.live_summary_snapshot,
  };
}

/**
 * Callbacks that show a moment before all its parts have loaded. `showBeginning` gets the first lines of a long
 * transcript.
 */
export interface EarlyParts {
  show: (detail: MomentDetail) => void;
  showBeginning: (transcript: EditableTranscript) => void;
}

/** The delay before the rest of a long transcript is loaded, so that the page can react to the user's first actions. */
const restAfterMs = 500;

/** Loads a moment for a user who is waiting, and passes each part to the page as soon as it arrives. */
export async function readDetailInSteps(
  momentId: number,
  signal: AbortSignal,
  { show, showBeginning }: EarlyParts,
): Promise<MomentDetail> {
  // Don't wait for the capabilities. If the live summary turns out to be supported, it is requested afterwards.
  const capabilities = loadSummaryCapabilities();
  const requestedParts = liveIncludes(cachedSummaryCapabilities());
  const reading = readWith(['transcript', ...requestedParts], momentId).then((detail) => {
    show({ ...detail, editable_transcript: undefined, transcript_load_failed: undefined });
    return detail;
  });
  markUserBlocking(reading);
  const transcript = readTranscript(momentId, {
    signal,
    async onFirstPage(beginning) {
      await reading;
      showBeginning(beginning);
      await abortableDelay(restAfterMs, signal);
    },
  });
  const detail = await reading;
  const missingParts = liveIncludes(await capabilities).filter(
    (part) => !requestedParts.includes(part),
  );
  const complete = missingParts.length > 0 ? await withLiveSummary(detail, missingParts) : detail;
  return attachTranscript(complete, await transcript);
}
