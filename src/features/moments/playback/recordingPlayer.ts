import { hearAlone } from '#base/hearAlone.ts';
import { isSiteReachable } from '#base/isSiteReachable.ts';
import { isAbortError } from '#transport/failures/errors.ts';
import { isRecordingUrlExpiring } from '#models/moments/isRecordingUrlExpiring.ts';
import type { MomentRecording } from '#models/moments/recording.ts';
import type { PlaybackSource } from './localCopy.ts';

/** In the order in which the speed button goes through them. */
const playbackRates = [1, 1.25, 1.5, 1.75, 2, 0.5, 0.75];

const nextPlaybackRate = (rate: number): number =>
  playbackRates[(playbackRates.indexOf(rate) + 1) % playbackRates.length]!;

/** What can be seen of a player. Times are in seconds. */
export interface PlayerView {
  playing: boolean;
  current: number;
  /** As the browser guesses it. */
  duration?: number;
  rate: number;
}

export const stoppedPlayer: PlayerView = { playing: false, current: 0, rate: 1 };

/** What a player plays now, and whom it tells. */
export interface PlayerInput {
  momentId: number;
  source?: PlaybackSource;
  /** On the service, whose address runs out. Absent while a copy on this device is played. */
  remote?: MomentRecording;
  /** Where it starts, in seconds. */
  start: number;
  renew: () => Promise<MomentRecording | undefined>;
  dropCopy: () => void;
  onChange: (change: Partial<PlayerView>) => void;
  /** It has come to another place, in seconds. */
  onMove: (time: number) => void;
  onFailure: () => void;
}

/** Browsers guess the length of files that tell none. What the service has measured holds, in whole seconds. */
export const trueDuration = (guessed: number, measured = 0): number =>
  measured > 0 && Math.abs(guessed - measured) > 2 ? measured : guessed;

/** In seconds, within what can be played. Until the length is known, every place can be. */
const withinDuration = (seconds: number, duration: number): number =>
  Math.max(0, Number.isNaN(duration) ? seconds : Math.min(seconds, duration));

/** Plays a recording in an audio element, and goes on from the same place when its address changes. */
export function recordingPlayer(first: PlayerInput) {
  let input = first;
  let element: HTMLAudioElement | null = null;
  let played: { momentId: number; assetId?: number } | undefined;
  let time = 0;
  let pendingSeek: number | undefined;
  let wantsPlay = false;
  let isRenewing = false;
  let hasRenewedAfterError = false;
  /** To a device whose clock is wrong, even a new address seems to have lapsed. */
  let isClockWrong = false;

  function showTime(seconds: number): void {
    time = seconds;
    input.onChange({ current: seconds });
    input.onMove(seconds);
  }
  const showPlaying = (playing: boolean) => input.onChange({ playing });

  function moveTo(seconds: number): void {
    if (!element) return;
    const duration = trueDuration(element.duration, input.source?.durationSec);
    const place = withinDuration(seconds, duration);
    if (element.readyState === HTMLMediaElement.HAVE_NOTHING) pendingSeek = place;
    else element.currentTime = place;
    showTime(place);
  }

  async function startElement(): Promise<void> {
    if (!element) return;
    const begun = element;
    if (begun.error) {
      pendingSeek = time;
      begun.load();
    }
    const { src } = begun;
    try {
      await begun.play();
    } catch (failure) {
      if (element !== begun || begun.src !== src || !begun.paused) return;
      // An element that failed waits for its new address.
      if (isRenewing) return;
      if (wantsPlay && !isAbortError(failure)) input.onFailure();
      wantsPlay = false;
      showPlaying(false);
    }
  }

  async function renewAndGoOn(): Promise<void> {
    isRenewing = true;
    const renewed = await input.renew();
    isRenewing = false;
    if (!renewed) {
      // It may play by now, from an address that the page has brought.
      const isPaused = element?.paused;
      if (wantsPlay && isPaused) input.onFailure();
      wantsPlay &&= isPaused === false;
      return;
    }
    isClockWrong = isRecordingUrlExpiring(renewed);
    // A new address reaches the element with the next drawing, which also goes on playing.
    if (wantsPlay && element?.getAttribute('src') === renewed.download_url) await startElement();
  }

  async function play({ withNewAddress = false } = {}): Promise<void> {
    wantsPlay = true;
    hasRenewedAfterError = false;
    const { remote } = input;
    const needsRenewal = remote && (withNewAddress || isRecordingUrlExpiring(remote));
    await (needsRenewal ? renewAndGoOn() : startElement());
  }

  /** The copy on this device and the file of the service are one recording: either may come while the other is heard. */
  function isPlayedAlready({ momentId, remote }: PlayerInput): boolean {
    if (played?.momentId !== momentId) return false;
    return !remote || !played.assetId || played.assetId === remote.asset.id;
  }

  function startAnew(): void {
    wantsPlay = false;
    hasRenewedAfterError = false;
    pendingSeek = undefined;
    time = 0;
    input.onChange({ current: 0, duration: undefined, playing: false });
  }

  function goOnAtNewAddress(): void {
    if (element?.readyState !== HTMLMediaElement.HAVE_NOTHING) return;
    // Before anything was heard, the place to begin at still counts.
    pendingSeek ??= time || undefined;
    if (wantsPlay) void startElement();
  }

  /** A file that was broken off has nothing left where somebody jumped to, but its beginning can be played. */
  async function leaveDeadEnd(): Promise<void> {
    const { error } = element!;
    // Where the network is gone, the file may well go on.
    if ((await isSiteReachable()) && element?.error === error) showTime(0);
  }

  return {
    /** Takes the element that it plays in. */
    attach: (next: HTMLAudioElement | null): void => void (element = next),
    moveTo,
    play,

    /** Takes what the page gives it now. */
    update: (next: PlayerInput): void => void (input = next),

    /** The element has another address. */
    takeSource(): void {
      const isSameRecording = isPlayedAlready(input);
      played = { momentId: input.momentId, assetId: input.remote?.asset.id };
      if (isSameRecording) goOnAtNewAddress();
      else startAnew();
    },

    moveToStart(): void {
      if ((element?.readyState ?? 0) >= HTMLMediaElement.HAVE_METADATA) moveTo(input.start);
    },

    toggle(): void {
      if (!element!.paused || (isRenewing && wantsPlay)) {
        wantsPlay = false;
        element!.pause();
        return;
      }
      // The address that the page is asking for is played as soon as it is there.
      if (isRenewing) wantsPlay = true;
      else void play({ withNewAddress: element!.error !== null });
    },

    cycleRate(): void {
      const rate = nextPlaybackRate(element!.playbackRate);
      // A new address would otherwise begin at the usual speed.
      element!.defaultPlaybackRate = rate;
      element!.playbackRate = rate;
    },

    /** Of the audio element. */
    events: {
      onLoadedMetadata() {
        const place = pendingSeek ?? input.start;
        pendingSeek = undefined;
        if (place > 0) moveTo(place);
      },
      onDurationChange() {
        const { duration } = element!;
        if (Number.isFinite(duration)) input.onChange({ duration });
      },
      onTimeUpdate() {
        const { readyState, error, ended, currentTime } = element!;
        // While an address is exchanged, the element stands at 0; after a failure, where it failed.
        const isPlaced = readyState >= HTMLMediaElement.HAVE_METADATA && !error;
        if (isPlaced && !ended) showTime(currentTime);
      },
      onPlay() {
        // Headphones, or the end of a call, let it go on as well.
        if (!element!.paused) wantsPlay = true;
        hearAlone(element!);
        showPlaying(true);
      },
      onPause() {
        const { error, readyState, paused } = element!;
        // The system pauses as well, when a headset is pulled out: a new address must not play on then.
        if (paused && !error && readyState > HTMLMediaElement.HAVE_NOTHING) wantsPlay = false;
        showPlaying(false);
      },
      onEnded() {
        wantsPlay = false;
        showPlaying(false);
        showTime(0);
      },
      onRateChange: () => input.onChange({ rate: element!.playbackRate }),
      onError() {
        if (!input.remote) {
          input.dropCopy();
          return;
        }
        if (isRenewing) return;
        const hasLapsed = isRecordingUrlExpiring(input.remote) && !isClockWrong;
        if (!hasRenewedAfterError || hasLapsed) {
          hasRenewedAfterError = true;
          void renewAndGoOn();
          return;
        }
        if (time === 0) {
          // The browser knows no such sound.
          if (wantsPlay) input.onFailure();
          wantsPlay = false;
          showPlaying(false);
          return;
        }
        wantsPlay = false;
        element!.pause();
        void leaveDeadEnd();
      },
    },
  };
}
