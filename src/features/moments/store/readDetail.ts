import { abortableDelay } from '#base/abortable.ts';
import { markUserBlocking } from '#base/userBlocking.ts';
import {
  cachedSummaryCapabilities,
  loadSummaryCapabilities,
} from '#models/summary/capabilities/loadSummaryCapabilities.ts';
import type { SummaryCapabilities } from '#models/summary/capabilities/summaryCapabilities.ts';
import { momentsApi } from '#models/moments/api.ts';
import type { MomentInclude } from '#models/moments/readingCalls.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { EditableTranscript } from '#models/transcripts/editableTranscript.ts';
import { attachTranscript, readTranscript } from '#models/transcripts/withMomentTranscript.ts';

const liveIncludes = (capabilities?: SummaryCapabilities | null): MomentInclude[] => {
  if (!capabilities?.live_summary_supported) return [];
  return capabilities.live_summary_blocks_supported
    ? ['live_summary', 'live_summary_snapshot']
    : ['live_summary'];
};

const read = (momentId: number, more: MomentInclude[]): Promise<MomentDetail> =>
  momentsApi.getMoment(momentId, ['document', 'recording_url', 'speaker_map', ...more]);

/** Reads a moment with all its parts. */
export async function readDetail(momentId: number): Promise<MomentDetail> {
  const live = liveIncludes(await loadSummaryCapabilities());
  const [detail, transcript] = await Promise.all([
    read(momentId, ['transcript', ...live]),
    readTranscript(momentId),
  ]);
  return attachTranscript(detail, transcript);
}

/** Reads a moment that the service still works on. Its words, which may be many, are read once for each revision. */
export async function readDetailAgain(
  momentId: number,
  known: () => MomentDetail | undefined,
): Promise<MomentDetail> {
  const words = known()?.editable_transcript;
  // Those of a recording that was cut short have no revision yet, and may become more.
  if (!words?.segments.length || words.revision === 0) return readDetail(momentId);
  const detail = await read(momentId, liveIncludes(await loadSummaryCapabilities()));
  // Somebody may have named its speakers meanwhile.
  const { editable_transcript: transcript, transcript_text = null } = known() ?? {};
  if (!transcript || detail.moment.transcript_revision > transcript.revision)
    return readDetail(momentId);
  return attachTranscript({ ...detail, transcript_text }, transcript);
}

/** Adds what was summed up live. Without it the moment is worth showing all the same. */
async function withLiveSummary(detail: MomentDetail, live: MomentInclude[]): Promise<MomentDetail> {
  const { id, summary_run_id } = detail.moment;
  const found = await momentsApi.getMoment(id, [...live, 'speaker_map']).catch(() => undefined);
  if (!found || found.moment.summary_run_id !== summary_run_id) return detail;
  return {
    ...detail,
    live_summary_markdown: found.live_summary_markdown ?? detail.live_summary_markdown,
    live_summary_snapshot: found.live_summary_snapshot ?? detail.live_summary_snapshot,
  };
}

/** Who waits for a moment sees it before its transcript is there, and the first lines of a long one before the others. */
export interface FirstSight {
  show: (detail: MomentDetail) => void;
  showBeginning: (transcript: EditableTranscript) => void;
}

/** What a user does first with an opened moment comes before the rest of a long transcript. */
const restAfterMs = 500;

/** Reads a moment for a user who waits. */
export async function readDetailInSteps(
  momentId: number,
  signal: AbortSignal,
  { show, showBeginning }: FirstSight,
): Promise<MomentDetail> {
  const capabilities = loadSummaryCapabilities();
  const asked = liveIncludes(cachedSummaryCapabilities());
  const reading = read(momentId, ['transcript', ...asked]).then((detail) => {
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
  const missing = liveIncludes(await capabilities).filter((part) => !asked.includes(part));
  const whole = missing.length > 0 ? await withLiveSummary(detail, missing) : detail;
  return attachTranscript(whole, await transcript);
}
