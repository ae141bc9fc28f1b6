import type { MomentDetail } from '#records/moments/momentDetail.ts';

/** A stretch of the recording in which a speaker is heard. */
export interface RecordingClip {
  download_url: string;
  start_ms: number;
  duration_ms: number;
  sample_text: string;
}

/** The longest stretch of what a speaker says. */
export function recordingClipOf(
  detail: MomentDetail | undefined,
  speakerId: string | undefined,
): RecordingClip | undefined {
  const download_url = detail?.recording?.download_url;
  if (!download_url || speakerId === undefined) return undefined;
  let longest: RecordingClip | undefined;
  for (const segment of detail.editable_transcript?.segments ?? []) {
    const { speaker_id, start_ms, duration_ms = 0, text } = segment;
    const isHeard = Number.isFinite(start_ms) && start_ms >= 0 && Number.isFinite(duration_ms);
    if (speaker_id === speakerId && isHeard && duration_ms > (longest?.duration_ms ?? 0))
      longest = { download_url, start_ms, duration_ms, sample_text: text };
  }
  return longest;
}
