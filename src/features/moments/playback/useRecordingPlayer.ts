import { useCallback, useEffect, useLayoutEffect, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import type { MomentRecording } from '#models/moments/recording.ts';
import { useToast } from '#ui/toast/useToast.ts';
import type { PlaybackSource } from './localCopy.ts';
import {
  type PlayerInput,
  type PlayerView,
  recordingPlayer,
  stoppedPlayer,
  trueDuration,
} from './recordingPlayer.ts';
import { useLocalCopy } from './useLocalCopy.ts';
import { type RenewRecording, useRenewedRecording } from './useRenewedRecording.ts';

export interface RecordingPlayerInput {
  momentId: number;
  recording?: MomentRecording;
  /** Renews the URL of the recording. Needed if the listener doesn't own the recording. */
  renewRecording?: RenewRecording;
  /** The start position in milliseconds. */
  initialPositionMs?: number;
  /** Each new number moves the player to `initialPositionMs` again. */
  positionRequestId?: number;
  /** Called with the position in milliseconds. */
  onTimeChange?: (time: number) => void;
  onPlayingChange?: (playing: boolean) => void;
}

/**
 * Whether the copy on this device is shorter than the recording on the service. A copy of unknown duration counts as
 * shorter.
 */
const isShorter = ({ durationSec = 0 }: PlaybackSource, remote?: MomentRecording): boolean =>
  durationSec + 5 < (remote?.asset.duration_sec ?? 0);

const remoteSource = ({ asset, download_url }: MomentRecording): PlaybackSource => ({
  url: download_url,
  filename: asset.filename,
  durationSec: asset.duration_sec,
});

/** Returns what to play: a complete copy on this device, or else the recording on the service. */
function useRecordingSource({ momentId, recording, renewRecording }: RecordingPlayerInput) {
  const { copy, dropCopy } = useLocalCopy(momentId, recording !== undefined);
  const { remote, renew } = useRenewedRecording(momentId, recording, renewRecording);
  if (copy && !isShorter(copy, remote)) return { source: copy, remote: undefined, renew, dropCopy };
  return { source: remote && remoteSource(remote), remote, renew, dropCopy };
}

/** Plays the recording of a moment. */
export function useRecordingPlayer(props: RecordingPlayerInput) {
  const { momentId, initialPositionMs = 0, positionRequestId = 0 } = props;
  const { onTimeChange, onPlayingChange } = props;
  const { t } = useTranslation();
  const show = useToast();
  const recordingSource = useRecordingSource(props);
  const { source } = recordingSource;
  const [view, setView] = useState(stoppedPlayer);

  const input: PlayerInput = {
    ...recordingSource,
    momentId,
    start: initialPositionMs / 1000,
    onChange(change: Partial<PlayerView>) {
      setView((before) => ({ ...before, ...change }));
      if (change.playing !== undefined) onPlayingChange?.(change.playing);
    },
    onMove: (time) => onTimeChange?.(Math.round(time * 1000)),
    onFailure: () => show(t('share.recordingFailed'), 'error'),
  };
  const [player] = useState(() => recordingPlayer(input));
  // Keep this order: the player needs the new input before it can take the new source and move to the new position.
  useLayoutEffect(() => player.update(input));
  useLayoutEffect(() => player.takeSource(), [player, momentId, source?.url]);
  useEffect(() => player.moveToStart(), [player, initialPositionMs, positionRequestId]);
  const seekTo = useCallback(
    (milliseconds: number, { play = false } = {}) => {
      player.moveTo(milliseconds / 1000);
      if (play) void player.play();
    },
    [player],
  );

  return {
    attach: player.attach,
    source,
    events: player.events,
    controls: {
      ...view,
      duration: trueDuration(view.duration ?? 0, source?.durationSec),
      onToggle: player.toggle,
      onSeek: player.moveTo,
      onCycleRate: player.cycleRate,
    },
    seekTo,
  };
}
