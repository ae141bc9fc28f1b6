import { useMemo, useState } from 'react';
import { momentsApi } from '#models/moments/api.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { MomentRecording } from '#models/moments/recording.ts';

/** A part of the recording in which a speaker can be heard. */
interface RecordingClip {
  download_url: string;
  start_ms: number;
  duration_ms: number;
  sample_text: string;
}

/** Returns the part of the recording with the longest segment of a speaker. */
function recordingClipOf(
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

interface Renewal {
  /** The URL that no longer works. */
  replaces: string;
  recording?: MomentRecording;
}

/**
 * Returns a part of the recording in which the speaker can be heard. Its URL changes when the uploaded file replaces
 * the sound of the live transcription.
 */
export function useRecordingClip(momentId: number, detail?: MomentDetail, speakerId?: string) {
  const [renewal, setRenewal] = useState<Renewal>();
  const given = detail?.recording;
  const isRenewed = renewal !== undefined && renewal.replaces === given?.download_url;
  const recording = isRenewed ? renewal.recording : given;
  const recordingClip = useMemo(
    () => recordingClipOf(detail && { ...detail, recording }, speakerId),
    [detail, recording, speakerId],
  );

  /** Requests a new URL for the recording, but only once. Resolves to whether there is one. */
  async function renewClip(): Promise<boolean> {
    if (!given || isRenewed) return false;
    try {
      const now = (await momentsApi.getMoment(momentId, ['recording_url'])).recording;
      setRenewal({ replaces: given.download_url, recording: now });
      return now !== undefined;
    } catch {
      return false;
    }
  }
  return { recordingClip, renewClip };
}
