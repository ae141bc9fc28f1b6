/*
 * Chooses one endpoint of a broadcast and gives it to `LivePlayer`. If FLV fails, the player calls
 * `onHandOver`, which sets a state, and the next render chooses HLS. For a new address, the player
 * calls `refreshSource`, which picks the endpoint of the same protocol from the renewed list.
 */
import { useState } from 'react';
import type { ConferenceCdnEndpoint } from '#models/conferences/mediaAccess.ts';
import { playsHlsNatively } from './hlsStream.ts';
import { LivePlayer } from './LivePlayer.tsx';
import { choosePlayProtocol, endpointOf } from './liveSource.ts';

export interface PlaybackEndpoints {
  endpoints: ConferenceCdnEndpoint[];
  /** The time at which the endpoints stop working. */
  expiresAt: string;
}

interface ConferenceCdnPlayerProps extends PlaybackEndpoints {
  refreshEndpoints: () => Promise<PlaybackEndpoints>;
}

/** Plays a broadcast in the format that this browser plays best. If FLV fails, the player switches to HLS. */
export function ConferenceCdnPlayer({
  endpoints,
  expiresAt,
  refreshEndpoints,
}: ConferenceCdnPlayerProps) {
  // The initializer runs when the component mounts, so later renders don't create another video
  // element for this check.
  const [playsHls] = useState(() => playsHlsNatively(document.createElement('video')));
  const [hasFlvFailed, setFlvFailed] = useState(false);
  const hls = endpointOf(endpoints, 'hls');
  // The failure is remembered until the component unmounts. If the endpoints no longer include
  // HLS, the normal choice applies again, and FLV gets another chance.
  const protocol = hls && hasFlvFailed ? 'hls' : choosePlayProtocol(endpoints, playsHls);
  if (!protocol) return null;

  async function refreshSource() {
    const renewed = await refreshEndpoints();
    const endpoint = endpointOf(renewed.endpoints, protocol!);
    if (!endpoint)
      throw new Error(`conference ${protocol!.toUpperCase()} playback endpoint is unavailable`);
    return { url: endpoint.url, expiresAt: renewed.expiresAt };
  }
  // The key gives each protocol its own player. After a switch, HLS therefore starts with a new
  // video element and without the failures counted for FLV.
  return (
    <LivePlayer
      key={protocol}
      protocol={protocol}
      url={endpointOf(endpoints, protocol)!.url}
      expiresAt={expiresAt}
      refreshSource={refreshSource}
      onHandOver={protocol === 'flv' && hls ? () => setFlvFailed(true) : undefined}
    />
  );
}
