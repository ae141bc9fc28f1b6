import { useEffect, useEffectEvent } from 'react';
import type { MomentRecording } from '#models/moments/recording.ts';
import { shareApi } from '#models/shares/api.ts';
import type { ShareRecordingLink, SharedMomentView } from '#models/shares/shareMappers.ts';
import { t } from '#i18n/texts.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { refetchShare, type OpenLink } from './refetchShare.ts';

const renewedBefore = 60_000;
/** A timer of more milliseconds runs out at once. */
const longestTimer = 2 ** 31 - 1;

/** A visitor knows the file by its address alone. */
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

/** The recording behind a link, with an address that is renewed before it runs out. */
export function useShareRecording({ link, share }: SharedRecordingSource) {
  const { token } = link;
  const { title } = share.moment;

  /** Its owner may have taken it back meanwhile. */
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
      const left = Date.parse(expiresAt) - Date.now() - renewedBefore;
      timer = setTimeout(left > longestTimer ? wait : reload, Math.min(left, longestTimer));
    };
    if (Date.parse(expiresAt) - Date.now() > renewedBefore) wait();
    return () => clearTimeout(timer);
  });
  const expiresAt = recording?.expires_at;
  useEffect(() => (expiresAt ? renewInTime(expiresAt) : undefined), [expiresAt]);

  return { ...loaded, renew: load };
}
