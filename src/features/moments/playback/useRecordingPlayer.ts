import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { useTranslation } from '#texts/texts.ts';
import { isAbortError } from '#transport/failures/errors.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { isRecordingUrlExpiring } from '#records/moments/isRecordingUrlExpiring.ts';
import type { MomentRecording } from '#records/moments/recording.ts';
import type { PlaybackSource } from './localCopy.ts';
import { nextPlaybackRate } from './playbackRates.ts';
import { useLocalCopy } from './useLocalCopy.ts';
import { type RenewRecording, useRenewedRecording } from './useRenewedRecording.ts';

export interface RecordingPlayerInput {
  momentId: number;
  recording?: MomentRecording;
  /** For whoever may not ask for the file itself. */
  renewRecording?: RenewRecording;
  /** Where it starts, in milliseconds. */
  initialPositionMs?: number;
  /** A new number moves it there again. */
  positionRequestId?: number;
  /** In milliseconds. */
  onTimeChange?: (time: number) => void;
  onPlayingChange?: (playing: boolean) => void;
}

const remoteSource = ({ asset, download_url }: MomentRecording): PlaybackSource => ({
  url: download_url,
  filename: asset.filename,
  durationSec: asset.duration_sec,
});

/** Browsers guess the length of files that tell none. What the service has measured holds, in whole seconds. */
const trueDuration = (guessed: number, measured = 0): number =>
  measured > 0 && Math.abs(guessed - measured) > 2 ? measured : guessed;

/** In seconds, within what can be played. Until the length is known, every place can be. */
const withinDuration = (seconds: number, duration: number): number =>
  Math.max(0, Number.isNaN(duration) ? seconds : Math.min(seconds, duration));

/** Plays the recording of a moment: a copy on this device before the service's, whose address it renews. */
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
  const tellFailure = () => show(t('share.recordingFailed'), 'error');
  const audio = useRef<HTMLAudioElement>(null);
  const { copy, dropCopy } = useLocalCopy(momentId, recording !== undefined);
  const { remote, renew } = useRenewedRecording(momentId, recording, renewRecording);
  const source = copy ?? (remote && remoteSource(remote));
  /** All addresses of one recording share it. */
  const sourceKey = `${momentId} ${copy?.url ?? `remote:${remote?.asset.id ?? ''}`}`;

  const [playing, setPlaying] = useState(false);
  const [current, setCurrent] = useState(0);
  const [knownDuration, setKnownDuration] = useState<number>();
  const [rate, setRate] = useState(1);
  /** What must outlast a change of the address. */
  const held = useRef({
    wantsPlay: false,
    renewing: false,
    renewedAfterError: false,
    /** The copy on this device went while it played. */
    hasLostCopy: false,
    sourceKey: '',
    time: 0,
    pendingSeek: undefined as number | undefined,
  }).current;

  function reportTime(seconds: number) {
    held.time = seconds;
    setCurrent(seconds);
    onTimeChange?.(Math.round(seconds * 1000));
  }

  function reportPlaying(value: boolean) {
    setPlaying(value);
    onPlayingChange?.(value);
  }

  function moveTo(seconds: number) {
    const element = audio.current;
    if (!element) return;
    const place = withinDuration(seconds, trueDuration(element.duration, source?.durationSec));
    if (element.readyState === HTMLMediaElement.HAVE_NOTHING) held.pendingSeek = place;
    else element.currentTime = place;
    reportTime(place);
  }

  async function startElement() {
    const element = audio.current;
    if (!element) return;
    if (element.error) {
      held.pendingSeek = held.time;
      element.load();
    }
    const { src } = element;
    try {
      await element.play();
    } catch (failure) {
      if (element !== audio.current || element.src !== src || !element.paused) return;
      // An element that failed waits for its new address.
      if (held.renewing) return;
      if (held.wantsPlay && !isAbortError(failure)) tellFailure();
      held.wantsPlay = false;
      reportPlaying(false);
    }
  }

  async function renewAndGoOn() {
    held.renewing = true;
    const renewed = await renew();
    held.renewing = false;
    if (!renewed) {
      // It may play by now, from an address that the page has brought.
      const isPaused = audio.current?.paused;
      if (held.wantsPlay && isPaused) tellFailure();
      held.wantsPlay &&= isPaused === false;
      return;
    }
    // A new address reaches the element with the next drawing, which also goes on playing.
    if (held.wantsPlay && audio.current?.getAttribute('src') === renewed.download_url)
      await startElement();
  }

  async function play({ withNewAddress = false } = {}) {
    held.wantsPlay = true;
    held.renewedAfterError = false;
    const needsRenewal =
      !copy && remote !== undefined && (withNewAddress || isRecordingUrlExpiring(remote));
    await (needsRenewal ? renewAndGoOn() : startElement());
  }

  function toggle() {
    const element = audio.current!;
    if (element.paused && !held.renewing) {
      void play({ withNewAddress: element.error !== null && !copy });
      return;
    }
    held.wantsPlay = false;
    element.pause();
  }

  function startAnew() {
    Object.assign(held, { wantsPlay: false, renewedAfterError: false, pendingSeek: undefined });
    held.time = 0;
    setCurrent(0);
    setKnownDuration(undefined);
    reportPlaying(false);
  }
  function goOnAtNewAddress() {
    const element = audio.current;
    if (!element || element.readyState !== HTMLMediaElement.HAVE_NOTHING) return;
    // Before anything was heard, the place to begin at still counts.
    held.pendingSeek ??= held.time || undefined;
    if (held.wantsPlay) void startElement();
  }
  /** A file that was broken off has nothing left where somebody jumped to, but its beginning can be played. */
  function beginAgain() {
    held.wantsPlay = false;
    audio.current!.pause();
    reportTime(0);
  }
  const takeSource = useEffectEvent(() => {
    const isSameRecording = held.hasLostCopy || held.sourceKey === sourceKey;
    Object.assign(held, { hasLostCopy: false, sourceKey });
    if (isSameRecording) goOnAtNewAddress();
    else startAnew();
  });
  useLayoutEffect(() => takeSource(), [sourceKey, source?.url]);

  const moveToInitial = useEffectEvent(() => {
    const hasMetadata = (audio.current?.readyState ?? 0) >= HTMLMediaElement.HAVE_METADATA;
    if (hasMetadata) moveTo(initialPositionMs / 1000);
  });
  useEffect(() => moveToInitial(), [initialPositionMs, positionRequestId]);

  const events = {
    onLoadedMetadata() {
      const place = held.pendingSeek ?? initialPositionMs / 1000;
      held.pendingSeek = undefined;
      if (place > 0) moveTo(place);
    },
    onDurationChange() {
      const { duration } = audio.current!;
      if (Number.isFinite(duration)) setKnownDuration(duration);
    },
    onTimeUpdate() {
      const element = audio.current!;
      // While an address is exchanged, the element stands at 0; after a failure, where it failed.
      const isPlaced = element.readyState >= HTMLMediaElement.HAVE_METADATA && !element.error;
      if (isPlaced && !element.ended) reportTime(element.currentTime);
    },
    onPlay: () => reportPlaying(true),
    onPause() {
      const { error, readyState, paused } = audio.current!;
      // The system pauses as well, when a headset is pulled out: a new address must not play on then.
      if (paused && !error && readyState > HTMLMediaElement.HAVE_NOTHING) held.wantsPlay = false;
      reportPlaying(false);
    },
    onEnded() {
      held.wantsPlay = false;
      reportPlaying(false);
      reportTime(0);
    },
    onRateChange: () => setRate(audio.current!.playbackRate),
    onError() {
      if (copy) {
        held.hasLostCopy = held.wantsPlay;
        dropCopy();
        return;
      }
      if (held.renewing) return;
      if (held.renewedAfterError) {
        if (held.time > 0) beginAgain();
        return;
      }
      held.renewedAfterError = true;
      void renewAndGoOn();
    },
  };

  return {
    audio,
    source,
    events,
    controls: {
      current,
      duration: trueDuration(knownDuration ?? 0, source?.durationSec),
      playing,
      rate,
      onToggle: toggle,
      onSeek: moveTo,
      onCycleRate() {
        // A new address would otherwise begin at the usual speed.
        audio.current!.defaultPlaybackRate = nextPlaybackRate(rate);
        audio.current!.playbackRate = nextPlaybackRate(rate);
      },
    },
    seekTo(milliseconds: number, { play: andPlay = false } = {}) {
      moveTo(milliseconds / 1000);
      if (andPlay) void play();
    },
  };
}
