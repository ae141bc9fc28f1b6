/*
 * Shows a broadcast's video with its controls, subtitles and messages inside a frame that can
 * float. `useReplayAccess` turns the parts into one recording and supplies the current part, its
 * offset and the media element. The element goes on to the hooks for recovery and subtitles, and
 * the playback state decides what the card shows and whether the frame may float. Closing the
 * floating frame pauses the video.
 */
import type { Ref } from 'react';
import { usePlayerHandle } from '#features/moments/playback/usePlayerHandle.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import { VideoIcon } from '#ui/icons/icons.ts';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { useReplayCaptions } from '../reading/useReplayCaptions.ts';
import { ConferenceFloatingPlayer } from './ConferenceFloatingPlayer.tsx';
import { ReplayCard } from './ReplayCard.tsx';
import type { ReplaySeekHandle } from './timeline.ts';
import { type ReplayAccessProps, useReplayAccess } from './useReplayAccess.ts';
import { useVideoReplayRecovery } from './useVideoReplayRecovery.ts';
import { VideoReplayStage } from './VideoReplayStage.tsx';

interface ConferenceVideoReplayPlayerProps extends ReplayAccessProps {
  ref?: Ref<ReplaySeekHandle>;
}

/** Plays the video of a broadcast. Several files are played as one recording. */
export function ConferenceVideoReplayPlayer({ ref, ...props }: ConferenceVideoReplayPlayerProps) {
  const { t } = useTranslation();
  const replay = useReplayAccess('video', props);
  // `error` takes the place of the waiting messages and prevents floating, while `refreshError`
  // only adds a notice above the video, whose button loads the access again.
  const { playback, element, part, playing, loading, error } = replay;
  const toggleRef = usePlayerHandle(ref, replay.seekTo);
  // True while the video waits for data, which marks both the card and the stage as busy.
  const buffering = useVideoReplayRecovery(element, playback.mediaError);
  // Subtitles are timed from the start of the broadcast, so the part's offset is needed to shift
  // them. A missing duration becomes 0, which means that the end isn't cut, and without a URL no
  // subtitles are added.
  useReplayCaptions(element, part?.playback_url, replay.offsetMs, part?.duration_ms ?? 0);

  const isProcessing = props.status === 'processing';
  // While the status is `processing`, an existing part isn't shown either, so there is no video
  // element and nothing can float.
  const isPlayable = part !== undefined && !isProcessing;
  // Only a replay of several parts has a label. The index starts at 0, so index 0 of 3 is shown as
  // part 1 of 3.
  const partLabel =
    replay.partCount > 1
      ? t('conference.media.videoReplayPart', {
          current: replay.index + 1,
          total: replay.partCount,
        })
      : undefined;

  // Seeking passes on the current `playing` value, so a paused video stays paused even if the
  // target is in another part. The class of the loading placeholder matters beyond its style,
  // because the floating frame looks for it to measure its own height.
  return (
    <ConferenceFloatingPlayer
      playing={playing}
      enabled={isPlayable && !error}
      onDismiss={playback.pause}
    >
      <ReplayCard
        title={t('conference.media.videoReplayTitle')}
        icon={<VideoIcon size={16} />}
        busy={isProcessing || loading || buffering}
      >
        {replay.refreshError && (
          <ErrorNotice message={t('common.loadFailed')} onRetry={playback.load} />
        )}
        {isPlayable ? (
          <VideoReplayStage
            toggleRef={toggleRef}
            position={replay.position}
            duration={replay.duration}
            partLabel={partLabel}
            playing={playing}
            buffering={buffering}
            onToggle={playing ? playback.pause : playback.play}
            onSeek={(seconds) => replay.seekTo(seconds * 1000, { play: playing })}
          >
            <video ref={playback.attach} playsInline preload="metadata" {...playback.events} />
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
          <ErrorNotice message={t('conference.replay.videoLoadFailed')} onRetry={playback.retry} />
        )}
      </ReplayCard>
    </ConferenceFloatingPlayer>
  );
}
