import { useEffect, useRef, useState } from 'react';
import { momentAssetsApi } from '#models/assets/api.ts';
import { momentsApi } from '#models/moments/api.ts';
import { isRecordingUrlExpiring } from '#models/moments/isRecordingUrlExpiring.ts';
import type { MomentRecording } from '#models/moments/recording.ts';
import { ignoreNotFound } from '#transport/failures/errors.ts';

interface Renewal {
  momentId: number;
  /** The expired URL. */
  replaces: string;
  recording: MomentRecording;
}

/** Function that requests the recording again, with a new URL. */
export type RenewRecording = (old: MomentRecording) => Promise<MomentRecording>;

async function renewAsOwner(momentId: number, { asset }: MomentRecording) {
  try {
    return await momentAssetsApi.getMomentAssetDownload(asset.id);
  } catch (failure) {
    ignoreNotFound(failure);
    // The recording device has uploaded its sound, which replaces the live audio.
    const { recording } = await momentsApi.getMoment(momentId, ['recording_url']);
    if (!recording) throw failure;
    return recording;
  }
}

/** Returns the recording of a moment on the service, and a function that renews its URL. */
export function useRenewedRecording(
  momentId: number,
  given?: MomentRecording,
  renewRecording: RenewRecording = (old) => renewAsOwner(momentId, old),
): { remote?: MomentRecording; renew: () => Promise<MomentRecording | undefined> } {
  const [renewal, setRenewal] = useState<Renewal>();
  const latest = useRef({ momentId, given });
  useEffect(() => {
    latest.current = { momentId, given };
  });

  const isRenewed =
    renewal !== undefined &&
    renewal.momentId === momentId &&
    renewal.replaces === given?.download_url;
  const remote = isRenewed ? renewal.recording : given;

  /**
   * Resolves to the recording with a new URL. If the URL can't be renewed, resolves to the old recording as long as its
   * URL is valid for more than 30 seconds. Resolves to undefined after that, and if the player now shows another
   * recording.
   */
  async function renew(): Promise<MomentRecording | undefined> {
    if (!given || !remote) return undefined;
    try {
      const recording = await renewRecording(remote);
      const now = latest.current;
      const isSame =
        now.momentId === momentId &&
        now.given?.asset.id === given.asset.id &&
        now.given.download_url === given.download_url;
      if (!isSame) return undefined;
      setRenewal({ momentId, replaces: given.download_url, recording });
      return recording;
    } catch {
      return isRecordingUrlExpiring(remote) ? undefined : remote;
    }
  }
  return { remote, renew };
}
