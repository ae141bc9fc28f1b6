import { useEffect, useRef, useState } from 'react';
import { momentAssetsApi } from '#models/assets/api.ts';
import { isRecordingUrlExpiring } from '#models/moments/isRecordingUrlExpiring.ts';
import type { MomentRecording } from '#models/moments/recording.ts';

interface Renewal {
  momentId: number;
  /** The address that ran out. */
  replaces: string;
  recording: MomentRecording;
}

/** Gives the recording anew, with an address that works again. */
export type RenewRecording = (old: MomentRecording) => Promise<MomentRecording>;

const askOwner: RenewRecording = ({ asset }) => momentAssetsApi.getMomentAssetDownload(asset.id);

/** The recording of a moment on the service, whose address runs out and can be renewed. */
export function useRenewedRecording(
  momentId: number,
  given?: MomentRecording,
  renewRecording = askOwner,
): { remote?: MomentRecording; renew: () => Promise<MomentRecording | undefined> } {
  const [renewal, setRenewal] = useState<Renewal>();
  const latest = useRef({ momentId, given });
  useEffect(() => {
    latest.current = { momentId, given };
  });

  const isRenewed =
    renewal !== undefined &&
    renewal.momentId === momentId &&
    renewal.replaces === given?.download_url &&
    renewal.recording.asset.id === given.asset.id;
  const remote = isRenewed ? renewal.recording : given;

  /** Gives nothing when no address can be played, or the player has moved on to another recording. */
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
