import { type Ref, useEffect, useEffectEvent, useState } from 'react';
import { usePlayerHandle } from '#features/moments/playback/usePlayerHandle.ts';
import type { ConferenceReplayStatus } from '#models/conferences/broadcast.ts';
import type { ConferenceReplayAccessRecord } from '#models/conferences/replayAccess.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import { VideoIcon } from '#ui/icons/icons.ts';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import { useReplayCaptions } from '../reading/useReplayCaptions.ts';
import { ConferenceFloatingPlayer } from './ConferenceFloatingPlayer.tsx';
import { ReplayCard } from './ReplayCard.tsx';
import type { ReplaySeekHandle } from './timeline.ts';
import { useReplayParts } from './useReplayParts.ts';
import { useVideoReplayRecovery } from './useVideoReplayRecovery.ts';
import { VideoReplayStage } from './VideoReplayStage.tsx';

interface ConferenceVideoReplayPlayerProps {
  ref?: Ref<ReplaySeekHandle>;
  status: ConferenceReplayStatus;
  readyPartCount?: number;
  loadAccess: () => Promise<ConferenceReplayAccessRecord>;
  /** Called when the video can't be played. */
  onPlaybackError: () => void;
}

/** Plays the video of a broadcast. Several files are played as one recording. */
export function ConferenceVideoReplayPlayer({
  ref,
  status,
  readyPartCount,
  loadAccess,
  onPlaybackError,
}: ConferenceVideoReplayPlayerProps) {
  const { t } = useTranslation();
  const show = useToast();
  const [video, setVideo] = useState<HTMLVideoElement | null>(null);
  const [buffering, setBuffering] = useState(false);
  const replay = useReplayParts({
    element: video,
    play: () => void recovery.play(),
    status,
    readyPartCount,
    loadAccess,
    onPlaybackError,
  });
  const { access, part, index, playing, loading, error, setPlaying, seekTo } = replay;
  const recovery = useVideoReplayRecovery({
    video,
    partNumber: part?.part_number,
    buffering,
    playing,
    localSeconds: replay.localSeconds,
    loading,
    error,
    renew: replay.renew,
    fail: replay.fail,
    setBuffering,
    setPlaying,
    savePosition: replay.savePosition,
    onPauseRequested: replay.stayPaused,
  });
  const toggleRef = usePlayerHandle(ref, seekTo);
  useReplayCaptions(video, part?.playback_url, replay.offsetMs, part?.duration_ms ?? 0);

  const { playbackNotice, resuming } = recovery;
  const tell = useEffectEvent((notice: string) => void show(notice, 'info'));
  useEffect(() => {
    if (playbackNotice) tell(playbackNotice);
  }, [playbackNotice]);

  function toggle(): void {
    const isExpired = Date.parse(access!.expires_at) <= Date.now();
    const isPaused = video?.paused !== false;
    if ((!error || loading) && replay.isAboutToPlay()) recovery.pause();
    else if (error || (isPaused && isExpired)) void recovery.retry(true);
    else if (isPaused) void recovery.play();
    else recovery.pause();
  }

  function playNextPart(): void {
    if (index + 1 < access!.parts.length) replay.goToPart(index + 1, true);
    else setPlaying(false);
  }

  const isProcessing = status === 'processing';
  const isPlayable = part !== undefined && !isProcessing;
  const partCount = access?.parts.length ?? 0;
  const partLabel =
    partCount > 1
      ? t('conference.media.videoReplayPart', { current: index + 1, total: partCount })
      : undefined;

  return (
    <ConferenceFloatingPlayer
      playing={playing}
      enabled={isPlayable && !error}
      onDismiss={recovery.pause}
    >
      <ReplayCard
        title={t('conference.media.videoReplayTitle')}
        icon={<VideoIcon size={16} />}
        busy={isProcessing || loading || buffering}
      >
        {replay.refreshError && !error && (
          <ErrorNotice message={t('common.loadFailed')} onRetry={() => replay.load()} />
        )}
        {isPlayable ? (
          <VideoReplayStage
            toggleRef={toggleRef}
            position={replay.position}
            duration={replay.duration}
            partLabel={partLabel}
            playing={playing || resuming}
            buffering={buffering}
            onToggle={toggle}
            onSeek={(seconds) => seekTo(seconds * 1000, { play: playing })}
          >
            {/* oxlint-disable-next-line jsx-a11y/media-has-caption -- `useReplayCaptions` adds them */}
            <video
              ref={setVideo}
              playsInline
              preload="metadata"
              src={part.playback_url}
              onPlay={recovery.onPlay}
              onPause={() => {
                setPlaying(false);
                setBuffering(false);
              }}
              onLoadStart={() => setBuffering(true)}
              onWaiting={() => setBuffering(true)}
              onSeeking={() => setBuffering(true)}
              onSeeked={() => setBuffering(false)}
              onCanPlay={() => setBuffering(false)}
              onPlaying={() => setBuffering(false)}
              onLoadedMetadata={replay.onLoadedMetadata}
              onTimeUpdate={replay.onTimeUpdate}
              onEnded={playNextPart}
              onError={recovery.mediaError}
            />
          </VideoReplayStage>
        ) : loading && !isProcessing ? (
          <output className="vl-replay__waiting" aria-label={t('common.loading')}>
            <Spinner />
          </output>
        ) : (
          !error && (
            <p className="text-sm text-muted">{t('conference.media.videoReplayProcessing')}</p>
          )
        )}
        {error && (
          <ErrorNotice
            message={t('conference.replay.videoLoadFailed')}
            onRetry={() => recovery.retry()}
          />
        )}
      </ReplayCard>
    </ConferenceFloatingPlayer>
  );
}
