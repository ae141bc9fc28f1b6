/*
 * Binds the playback loop of `keepPlaying` to a video element and shows its status. An effect
 * starts the loop and stops it when the protocol, address or expiry changes. The loop reports back
 * through `setStatus`, and the retry button reaches it through the `playback` ref. The playback
 * control, if there is one, decides whether the video is paused or muted.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { AnimatedIcon } from '#ui/motion/AnimatedIcon.tsx';
import { useConferencePlaybackControl } from '../playback/playbackControl.ts';
import { openFlv } from './flvStream.ts';
import { openHls } from './hlsStream.ts';
import { keepPlaying, type LivePlayerStatus } from './keepPlaying.ts';
import type { PlaybackSource, PlayProtocol, RefreshSource } from './liveSource.ts';
import { StageNote } from './StageNote.tsx';

/**
 * The error appears at this number of failures in a row. For FLV, it matters only without
 * `onHandOver`, because the switch to another format already happens at the second failure.
 */
const streams = {
  hls: { open: openHls, failuresUntilError: 4 },
  flv: { open: openFlv, failuresUntilError: 3 },
};

interface LivePlayerProps extends PlaybackSource {
  protocol: PlayProtocol;
  refreshSource: RefreshSource;
  /** Plays the stream in another format. Undefined if there is none. */
  onHandOver?: () => void;
}

export function LivePlayer({
  protocol,
  url,
  expiresAt,
  refreshSource,
  onHandOver,
}: LivePlayerProps) {
  const { t } = useTranslation();
  const videoRef = useRef<HTMLVideoElement>(null);
  const control = useConferencePlaybackControl(videoRef);
  const [status, setStatus] = useState<LivePlayerStatus>('loading');
  const playback = useRef<ReturnType<typeof keepPlaying>>(undefined);

  // As an effect event, this reads the callbacks of the latest render without making them
  // dependencies. The parent creates `refreshSource` anew on each render, which would otherwise
  // restart the stream each time.
  const begin = useEffectEvent(() =>
    keepPlaying(videoRef.current!, {
      ...streams[protocol],
      source: { url, expiresAt },
      // Without a control, nothing is called here. The video then starts through `autoPlay`, and
      // is muted, as browsers commonly require for playback without a click.
      play: (video) => control?.play(video),
      refreshSource,
      handOver: onHandOver,
      report: setStatus,
    }),
  );
  // The cleanup stops the old loop before the next one begins, so two loops don't work on the same
  // video. An address that the loop renews by itself doesn't change these props and causes no
  // restart here.
  useEffect(() => {
    playback.current = begin();
    return playback.current.stop;
  }, [protocol, url, expiresAt]);

  return (
    <>
      {/* Live video has no captions. The transcript is shown beside the player. */}
      <video
        ref={videoRef}
        playsInline
        autoPlay={!control?.paused}
        muted={control?.muted ?? true}
        className="absolute inset-0 size-full object-contain"
      />
      {status === 'loading' && !control?.paused && (
        <StageNote>
          <Spinner size={20} />
          {t('conference.media.waiting')}
        </StageNote>
      )}
      {status === 'error' && (
        <StageNote>
          {t('conference.media.connectionFailed')}
          <Button variant="outline" size="sm" onClick={() => playback.current?.retry()}>
            <AnimatedIcon kind="refresh" size={14} />
            {t('common.retry')}
          </Button>
        </StageNote>
      )}
    </>
  );
}
