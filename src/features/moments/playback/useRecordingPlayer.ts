import { useCallback, useEffect, useLayoutEffect, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { useToast } from '#ui/toast/useToast.ts';
import type { MomentRecording } from '#models/moments/recording.ts';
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
const isPart = ({ durationSec = 0 }: PlaybackSource, remote?: MomentRecording): boolean =>
  durationSec + 5 < (remote?.asset.duration_sec ?? 0);

const remoteSource = ({ asset, download_url }: MomentRecording): PlaybackSource => ({
  url: download_url,
  filename: asset.filename,
  durationSec: asset.duration_sec,
});

/** Plays the recording of a moment, if possible from a complete copy on this device. */
export function useRecordingPlayer({
  momentId,
  recording,
  renewRecording,
  initialPositionMs = 0,
  positionRequestId = 0,
  onTimeChange,
  onPlayingChange,
}: RecordingPlayerInput) {
  const { t } = useTranslation();
  const show = useToast();
  const { copy: found, dropCopy } = useLocalCopy(momentId, recording !== undefined);
  const { remote, renew } = useRenewedRecording(momentId, recording, renewRecording);
  const copy = found && !isPart(found, remote) ? found : undefined;
  const source = copy ?? (remote && remoteSource(remote));
  const [view, setView] = useState(stoppedPlayer);

  const input: PlayerInput = {
    momentId,
    source,
    remote: copy ? undefined : remote,
    start: initialPositionMs / 1000,
    renew,
    dropCopy,
    onChange(change: Partial<PlayerView>) {
      setView((before) => ({ ...before, ...change }));
      if (change.playing !== undefined) onPlayingChange?.(change.playing);
    },
    onMove: (time) => onTimeChange?.(Math.round(time * 1000)),
    onFailure: () => show(t('share.recordingFailed'), 'error'),
  };
  const [player] = useState(() => recordingPlayer(input));
  useLayoutEffect(() => player.update(input));
  const assetId = input.remote?.asset.id;
  useLayoutEffect(() => player.takeSource(), [player, momentId, assetId, source?.url]);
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
