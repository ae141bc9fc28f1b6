/*
 * Shows a card with sound controls for a broadcast's recording, or a message if it can't be
 * played. `useReplayAccess` supplies the current part, the position in the whole recording and the
 * playback functions, and a hidden audio element does the playing. The card shows an error first,
 * then the notice about processing, then the controls, so a failed replay offers a retry whatever
 * its status is. The audio element stands outside these branches and stays mounted as long as
 * there is a part.
 */
import type { Ref } from 'react';
import { RecordingPlayerControls } from '#features/moments/playback/RecordingPlayerControls.tsx';
import { usePlayerHandle } from '#features/moments/playback/usePlayerHandle.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { AnimatedIcon } from '#ui/motion/AnimatedIcon.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { useRetry } from '#ui/status/useRetry.ts';
import { ReplayCard } from './ReplayCard.tsx';
import type { ReplaySeekHandle } from './timeline.ts';
import { type ReplayAccessProps, useReplayAccess } from './useReplayAccess.ts';

interface ConferenceAudioReplayPlayerProps extends ReplayAccessProps {
  ref?: Ref<ReplaySeekHandle>;
  /** Checks whether the service has finished the replay. */
  onRefresh?: () => unknown;
}

/**
 * Without `onRefresh`, only the message appears. Otherwise the button calls it through `useRetry`,
 * whose first value marks the button and its icon as busy during the request.
 */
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
  onRefresh,
  ...props
}: ConferenceAudioReplayPlayerProps) {
  const { t } = useTranslation();
  // Positions passed to `seekTo` are in milliseconds, while the controls report seconds, so a seek
  // to 90 seconds becomes 90,000.
  const replay = useReplayAccess('audio', props);
  const { playback, part, playing, loading } = replay;
  // Connects the parent's `ref` with `seekTo`, so that code outside the card can move the replay.
  // The returned ref goes to the controls.
  const toggleRef = usePlayerHandle(ref, replay.seekTo);

  return (
    <ReplayCard title={t('detail.originalRecording')} busy={loading}>
      {part && <audio ref={playback.attach} hidden preload="metadata" {...playback.events} />}
      {replay.error ? (
        <ErrorNotice message={t('common.loadFailed')} onRetry={playback.retry} />
      ) : props.status === 'processing' ? (
        <PendingReplay onRefresh={onRefresh} />
      ) : part ? (
        <RecordingPlayerControls
          toggleRef={toggleRef}
          current={replay.position}
          duration={replay.duration}
          playing={playing}
          onToggle={playing ? playback.pause : playback.play}
          onSeek={(seconds) => replay.seekTo(seconds * 1000)}
        />
      ) : (
        !loading && <p className="text-sm text-muted">{t('conference.media.replayUnavailable')}</p>
      )}
    </ReplayCard>
  );
}
