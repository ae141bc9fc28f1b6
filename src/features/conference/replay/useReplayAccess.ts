import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceReplayStatus } from '#models/conferences/broadcast.ts';
import type { ConferenceReplayAccessRecord } from '#models/conferences/replayAccess.ts';
import { useLatest } from '#ui/environment/useLatest.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { usePlaybackReport } from '../reading/playbackPosition.ts';
import { isReplayPlayable, type ReplayMode } from './replayMode.ts';
import { replayPlayback } from './replayPlayback.ts';
import { replayDuration, replayPartOffsets, type ReplaySeekHandle } from './timeline.ts';

export interface ReplayAccessProps {
  status: ConferenceReplayStatus;
  readyPartCount?: number;
  /** Memoize this function, because each new function is called at once. */
  loadAccess: () => Promise<ConferenceReplayAccessRecord>;
  /** Called when the replay can't be played. */
  onPlaybackError: () => void;
}

/** Loads the addresses of a replay, and returns its playback with the current state. */
export function useReplayAccess(mode: ReplayMode, props: ReplayAccessProps) {
  const { status, readyPartCount, loadAccess } = props;
  const { t } = useTranslation();
  const show = useToast();
  const showBlocked = () =>
    mode === 'video'
      ? show(t('conference.replay.playbackBlocked'), 'info')
      : show(t('share.recordingFailed'), 'error');
  const latest = useLatest({ ...props, showBlocked });
  const [playback] = useState(() =>
    replayPlayback(mode, {
      loadAccess: () => latest.current.loadAccess(),
      onPlaybackError: () => latest.current.onPlaybackError(),
      onBlocked: () => latest.current.showBlocked(),
    }),
  );

  const isPlayable = isReplayPlayable(status);
  useEffect(() => {
    if (isPlayable) void playback.load();
    return playback.cancelLoad;
  }, [isPlayable, status, readyPartCount, loadAccess, playback]);

  const { addresses, access, part, seconds, shouldPlay, element } = useStore(playback.store);
  const error = addresses === 'failed';
  const playing = shouldPlay && !error;
  const index = access && part ? access.parts.indexOf(part) : 0;
  const offsetMs = access ? replayPartOffsets(access)[index]! : 0;
  const positionMs = offsetMs + seconds * 1000;
  const announceSeek = usePlaybackReport(
    part && !error ? positionMs : null,
    part !== undefined && playing,
  );

  const seekTo: ReplaySeekHandle['seekTo'] = (wantedMs, options) => {
    announceSeek();
    playback.seekTo(wantedMs, options);
  };

  return {
    playback,
    /** Moves to a position in the whole recording, and lets the transcript follow. */
    seekTo,
    element,
    part,
    index,
    partCount: access?.parts.length ?? 0,
    offsetMs,
    /** In seconds, like `duration`. */
    position: positionMs / 1000,
    duration: access ? replayDuration(access) / 1000 : 0,
    /** Whether the replay plays, or will play as soon as its file has loaded. */
    playing,
    loading: isPlayable && (addresses === 'loading' || addresses === 'renewing'),
    error,
    refreshError: addresses === 'notRefreshed',
  };
}
