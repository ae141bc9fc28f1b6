import { useEffect, useEffectEvent } from 'react';
import { t } from '#i18n/texts.ts';
import type { MomentRecording } from '#models/moments/recording.ts';
import { shareApi } from '#models/shares/api.ts';
import type { ShareRecordingLink, SharedMomentView } from '#models/shares/shareMappers.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { refetchShare, type OpenLink } from './refetchShare.ts';

const renewalLeadMs = 60_000;
/** With a longer delay, `setTimeout` fires at once. */
const longestTimerMs = 2 ** 31 - 1;

/**
 * Returns the recording in the form that the player expects. Guests get only a download address, so the id and size are
 * 0.
 */
const recordingAt = (link: ShareRecordingLink, title: string): MomentRecording => ({
  asset: {
    id: 0,
    uri: '',
    filename: title || t('share.recording'),
    mime_type: link.mime_type ?? 'audio/mpeg',
    size_bytes: 0,
    duration_sec: link.duration_sec,
    source_type: 'audio',
  },
  download_url: link.download_url,
  expires_at: link.expires_at,
});

export interface SharedRecordingSource {
  link: OpenLink;
  share: SharedMomentView;
}

/** Loads the recording of a shared moment, and loads it again before its download address expires. */
export function useShareRecording({ link, share }: SharedRecordingSource) {
  const { token } = link;
  const { title } = share.moment;

  /** If loading fails, the owner may have removed the recording from the link, so load the link again, too. */
  async function load(): Promise<MomentRecording> {
    try {
      return recordingAt(await shareApi.getShareRecording(token), title);
    } catch (failure) {
      await refetchShare(link);
      throw failure;
    }
  }
  const loaded = useLoaded(token, load);
  const { value: recording, reload } = loaded;

  const renewInTime = useEffectEvent((expiresAt: string) => {
    let timer: ReturnType<typeof setTimeout>;
    const wait = () => {
      const remainingMs = Date.parse(expiresAt) - Date.now() - renewalLeadMs;
      timer = setTimeout(
        remainingMs > longestTimerMs ? wait : reload,
        Math.min(remainingMs, longestTimerMs),
      );
    };
    if (Date.parse(expiresAt) - Date.now() > renewalLeadMs) wait();
    return () => clearTimeout(timer);
  });
  const expiresAt = recording?.expires_at;
  useEffect(() => (expiresAt ? renewInTime(expiresAt) : undefined), [expiresAt]);

  return { ...loaded, renew: load };
}
