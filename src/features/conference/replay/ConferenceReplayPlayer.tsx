/*
 * Chooses between the video player, the sound player and a message for a broadcast's replay. The
 * choice is state, but it is checked against the current statuses in each render, so a status that
 * changes after a refresh can change the player. When a video fails, the user is offered the sound
 * and decides about the switch. Playback errors also load the session again in the background,
 * while the retry button of the message reports its failure.
 */
import { type Ref, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceReplayStatus } from '#models/conferences/broadcast.ts';
import type { ConferenceReplayAccessRecord } from '#models/conferences/replayAccess.ts';
import { Button } from '#ui/base/Button.tsx';
import { Notice } from '#ui/base/Notice.tsx';
import { HeadphonesIcon, VideoIcon } from '#ui/icons/icons.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { ConferenceAudioReplayPlayer } from './ConferenceAudioReplayPlayer.tsx';
import { ConferenceVideoReplayPlayer } from './ConferenceVideoReplayPlayer.tsx';
import { ReplayCard } from './ReplayCard.tsx';
import { isReplayPlayable, nextReplayMode } from './replayMode.ts';
import type { ReplaySeekHandle } from './timeline.ts';

interface ConferenceReplayPlayerProps {
  /**
   * Passed to the player that is shown, so the handle belongs to another player after a switch.
   */
  ref?: Ref<ReplaySeekHandle>;
  /** Undefined if the broadcast has no replay of this kind. */
  audioStatus?: ConferenceReplayStatus;
  videoStatus?: ConferenceReplayStatus;
  videoReadyPartCount?: number;
  /** Memoize this function, because each new function causes a request. */
  loadAudio: () => Promise<ConferenceReplayAccessRecord>;
  loadVideo: () => Promise<ConferenceReplayAccessRecord>;
  /** Loads the session again, because its replay may have become available. */
  onRefresh?: () => Promise<void>;
}

/** Plays the video of a past broadcast, or its sound if there is no video. */
export function ConferenceReplayPlayer({
  ref,
  audioStatus,
  videoStatus,
  videoReadyPartCount,
  loadAudio,
  loadVideo,
  onRefresh,
}: ConferenceReplayPlayerProps) {
  const { t } = useTranslation();
  // The function form runs only for the first render. Later choices come from the check below or
  // from the buttons.
  const [shown, show] = useState(() => nextReplayMode(undefined, audioStatus, videoStatus));
  const [hasVideoFailed, setVideoFailed] = useState(false);
  const [cause, setCause] = useState<unknown>();
  const mode = nextReplayMode(shown, audioStatus, videoStatus);
  // Setting state while rendering makes React render again at once. The comparison stops this as
  // soon as the choice is stable.
  if (mode !== shown) show(mode);

  async function refresh() {
    // Removes the previous failure, so that a successful attempt doesn't leave it in the message.
    setCause(undefined);
    try {
      // `onRefresh` exists here, because the message only receives `refresh` if there is one.
      await onRefresh!();
    } catch (failure) {
      // The failure is kept for the message and isn't thrown again, so the returned promise is
      // fulfilled either way.
      setCause(failure);
    }
  }

  /** Loads the session again after its replay has failed, because the session may have been unpublished. */
  const checkSession = () => void onRefresh?.().catch(() => {});

  // The two modes return different players, so a switch unmounts one and starts the other with
  // fresh state.
  if (mode === 'video')
    return (
      <section className="flex flex-col gap-3" aria-label={t('conference.media.videoReplayTitle')}>
        <ConferenceVideoReplayPlayer
          ref={ref}
          status={videoStatus ?? 'unavailable'}
          readyPartCount={videoReadyPartCount}
          loadAccess={loadVideo}
          onPlaybackError={() => {
            // The failed player stays on screen with its own retry. The flag only adds the offer
            // to play the sound, and only if that is playable.
            setVideoFailed(true);
            checkSession();
          }}
        />
        {hasVideoFailed && isReplayPlayable(audioStatus) && (
          <Notice
            action={
              <Button variant="outline" size="sm" onClick={() => show('audio')}>
                <HeadphonesIcon size={16} />
                {t('conference.replay.playAudio')}
              </Button>
            }
          >
            {t('conference.replay.audioAlternative')}
          </Notice>
        )}
      </section>
    );

  if (mode === 'audio')
    return (
      <section
        className="flex flex-col items-start gap-3"
        aria-label={t('detail.originalRecording')}
      >
        <ConferenceAudioReplayPlayer
          ref={ref}
          status={audioStatus ?? 'unavailable'}
          loadAccess={loadAudio}
          onRefresh={onRefresh}
          onPlaybackError={checkSession}
        />
        {isReplayPlayable(videoStatus) && (
          <Button
            variant="outline"
            size="sm"
            onClick={() => {
              // The flag outlives the video player, so without this the new one would appear with
              // the notice about the earlier failure.
              setVideoFailed(false);
              show('video');
            }}
          >
            <VideoIcon size={16} />
            {t('conference.replay.backToVideo')}
          </Button>
        )}
      </section>
    );

  // A broadcast without either kind of replay shows nothing, not even a card.
  if (!audioStatus && !videoStatus) return null;
  // One failed kind is enough for the message about a failure. For example, a failed video without
  // any sound counts as failed and not as unavailable.
  const hasFailed = audioStatus === 'failed' || videoStatus === 'failed';
  return (
    <ReplayCard title={t('detail.originalRecording')} busy={false}>
      <LoadFailedView
        variant="inline"
        message={t(
          hasFailed ? 'conference.media.replayFailed' : 'conference.media.replayUnavailable',
        )}
        cause={cause}
        toastError
        onRetry={onRefresh && refresh}
      />
    </ReplayCard>
  );
}
