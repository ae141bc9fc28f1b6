import { type Ref, useRef, useState } from 'react';
import { hearAlone } from '#base/hearAlone.ts';
import { RecordingPlayerControls } from '#features/moments/playback/RecordingPlayerControls.tsx';
import { usePlayerHandle } from '#features/moments/playback/usePlayerHandle.ts';
import type { ConferenceReplayStatus } from '#models/conferences/broadcast.ts';
import type { ConferenceReplayAccessRecord } from '#models/conferences/replayAccess.ts';
import { useTranslation } from '#i18n/texts.ts';
import { isAbortError } from '#transport/failures/errors.ts';
import { Button } from '#ui/base/Button.tsx';
import { AnimatedIcon } from '#ui/motion/AnimatedIcon.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { useRetry } from '#ui/status/useRetry.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { ReplayCard } from './ReplayCard.tsx';
import type { ReplaySeekHandle } from './timeline.ts';
import { useReplayParts } from './useReplayParts.ts';

interface ConferenceAudioReplayPlayerProps {
  ref?: Ref<ReplaySeekHandle>;
  status: ConferenceReplayStatus;
  loadAccess: () => Promise<ConferenceReplayAccessRecord>;
  /** Checks whether the service has finished the replay. */
  onRefresh?: () => unknown;
  /** Called when the sound can't be played. */
  onPlaybackError: () => void;
}

function PendingReplay({ onRefresh }: Pick<ConferenceAudioReplayPlayerProps, 'onRefresh'>) {
  const { t } = useTranslation();
  const [refreshing, refresh] = useRetry(onRefresh);
  return (
    <div className="flex flex-wrap items-center gap-3 text-sm text-muted">
      {t('conference.media.audioReplayPending')}
      {onRefresh && (
        <Button variant="outline" size="sm" loading={refreshing} onClick={() => void refresh()}>
          <AnimatedIcon kind="refresh" size={14} busy={refreshing} />
          {t('common.retry')}
        </Button>
      )}
    </div>
  );
}

/** Plays the sound of a broadcast. Several files are played as one recording. */
export function ConferenceAudioReplayPlayer({
  ref,
  status,
  loadAccess,
  onRefresh,
  onPlaybackError,
}: ConferenceAudioReplayPlayerProps) {
  const { t } = useTranslation();
  const show = useToast();
  const [audio, setAudio] = useState<HTMLAudioElement | null>(null);
  const replay = useReplayParts({ element: audio, play, status, loadAccess, onPlaybackError });
  const { access, part, index, playing, loading, error, setPlaying, seekTo } = replay;
  const toggleRef = usePlayerHandle(ref, seekTo);
  const hasRenewed = useRef(false);

  function play(): void {
    audio?.play().catch((failure: unknown) => {
      if (isAbortError(failure) || audio.error) return;
      setPlaying(false);
      show(t('share.recordingFailed'), 'error');
    });
  }

  /**
   * Requests a new address once before reporting an error, because the service replaces the sound file after a
   * broadcast.
   */
  function renewOnce(): void {
    const wantsPlay = playing || replay.isAboutToPlay();
    setPlaying(false);
    if (!hasRenewed.current) {
      hasRenewed.current = true;
      void replay.renew(wantsPlay);
      return;
    }
    replay.savePosition(wantsPlay);
    replay.fail(t('common.loadFailed'));
  }

  function playNextPart(): void {
    const next = index + 1;
    if (next < access!.parts.length) replay.goToPart(next, true);
    else seekTo(0);
    if (next === access!.parts.length) setPlaying(false);
  }

  return (
    <ReplayCard title={t('detail.originalRecording')} busy={loading}>
      {part && (
        // oxlint-disable-next-line jsx-a11y/media-has-caption -- the transcript stands beside it
        <audio
          ref={setAudio}
          hidden
          preload="metadata"
          src={part.playback_url}
          onPlay={({ currentTarget }) => {
            hearAlone(currentTarget);
            setPlaying(true);
          }}
          onPause={() => setPlaying(false)}
          onLoadedMetadata={replay.onLoadedMetadata}
          onTimeUpdate={replay.onTimeUpdate}
          onEnded={playNextPart}
          onError={renewOnce}
        />
      )}
      {error ? (
        <ErrorNotice
          message={t('common.loadFailed')}
          onRetry={() => replay.renew(replay.isAboutToPlay())}
        />
      ) : status === 'processing' ? (
        <PendingReplay onRefresh={onRefresh} />
      ) : part ? (
        <RecordingPlayerControls
          toggleRef={toggleRef}
          current={replay.position}
          duration={replay.duration}
          playing={playing}
          onToggle={() => (audio!.paused ? play() : audio!.pause())}
          onSeek={(seconds) => seekTo(seconds * 1000)}
        />
      ) : (
        !loading && <p className="text-sm text-muted">{t('conference.media.replayUnavailable')}</p>
      )}
    </ReplayCard>
  );
}
