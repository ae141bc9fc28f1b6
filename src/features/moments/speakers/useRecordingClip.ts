import { useMemo, useState } from 'react';
import { momentsApi } from '#records/moments/api.ts';
import type { MomentDetail } from '#records/moments/momentDetail.ts';
import type { MomentRecording } from '#records/moments/recording.ts';
import { recordingClipOf } from './recordingClip.ts';

interface Renewal {
  /** The address that leads nowhere any more. */
  replaces: string;
  recording?: MomentRecording;
}

/**
 * Where a speaker is heard in the recording. Right after a recording its address leads to what was heard live, and later
 * to the file that has taken its place.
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

  /** Asks once where the recording is now. Tells whether there is another place to listen to. */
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
