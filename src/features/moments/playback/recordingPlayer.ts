import { hearAlone } from '#base/hearAlone.ts';
import { isSiteReachable } from '#base/isSiteReachable.ts';
import { isRecordingUrlExpiring } from '#models/moments/isRecordingUrlExpiring.ts';
import type { MomentRecording } from '#models/moments/recording.ts';
import { isAbortError } from '#transport/failures/errors.ts';
import type { PlaybackSource } from './localCopy.ts';

/** Playback speeds in the order in which the speed button selects them. */
const playbackRates = [1, 1.25, 1.5, 1.75, 2, 0.5, 0.75];

const nextPlaybackRate = (rate: number): number =>
  playbackRates[(playbackRates.indexOf(rate) + 1) % playbackRates.length]!;

/** The state of a player that its controls show. Times are in seconds. */
export interface PlayerView {
  playing: boolean;
  current: number;
  /** The duration that the browser reports. It may be wrong, so use `trueDuration`. */
  duration?: number;
  rate: number;
}

export const stoppedPlayer: PlayerView = { playing: false, current: 0, rate: 1 };

/** The recording to play, and the callbacks of the component that shows the player. */
export interface PlayerInput {
  momentId: number;
  source?: PlaybackSource;
  /** The recording on the service, whose URL expires. Undefined while a copy on this device is played. */
  remote?: MomentRecording;
  /** The start position in seconds. */
  start: number;
  renew: () => Promise<MomentRecording | undefined>;
  dropCopy: () => void;
  onChange: (change: Partial<PlayerView>) => void;
  /** Called with the new position in seconds. */
  onMove: (time: number) => void;
  onFailure: () => void;
}

/**
 * Returns the duration that the service has measured, because the browser's duration may be only an estimate. A
 * difference of up to 2 seconds is ignored.
 */
export const trueDuration = (guessed: number, measured = 0): number =>
  measured > 0 && Math.abs(guessed - measured) > 2 ? measured : guessed;

/** Limits a position to the duration, in seconds. While the duration is unknown, any positive position is allowed. */
const withinDuration = (seconds: number, duration: number): number =>
  Math.max(0, Number.isNaN(duration) ? seconds : Math.min(seconds, duration));

/**
 * Creates a player for an audio element. If the URL of the recording changes, playback continues at the same position.
 */
export function recordingPlayer(first: PlayerInput) {
  let input = first;
  let element: HTMLAudioElement | null = null;
  let lastMomentId = first.momentId;
  /** The position in seconds. The element loses its own position when its URL changes or an error occurs. */
  let position = 0;
  /** The position to which the element moves as soon as it has loaded the duration. */
  let pendingPosition: number | undefined;
  /** Whether to play as soon as possible. The element may still be loading, or its URL may have expired. */
  let shouldPlay = false;
  /** Set while a new URL is being requested. */
  let isRenewing = false;
  /** Set when an error has led to a new URL, so that a broken recording doesn't request one URL after the other. */
  let hasRenewedAfterError = false;
  /** Set when even a new URL seems to have expired, because the clock of this device is wrong. */
  let isClockWrong = false;

  function showTime(seconds: number): void {
    position = seconds;
    input.onChange({ current: seconds });
    input.onMove(seconds);
  }
  const showPlaying = (playing: boolean) => input.onChange({ playing });

  /** Stops trying to play. Reports the failure only if the user is waiting for the playback. */
  function giveUp(): void {
    if (shouldPlay) input.onFailure();
    shouldPlay = false;
    showPlaying(false);
  }

  function moveTo(seconds: number): void {
    if (!element) return;
    const duration = trueDuration(element.duration, input.source?.durationSec);
    const target = withinDuration(seconds, duration);
    if (element.readyState === HTMLMediaElement.HAVE_NOTHING) pendingPosition = target;
    else element.currentTime = target;
    showTime(target);
  }

  async function startElement(): Promise<void> {
    if (!element) return;
    const begun = element;
    if (begun.error) {
      pendingPosition = position;
      begun.load();
    }
    const { src } = begun;
    try {
      await begun.play();
    } catch (failure) {
      if (element !== begun || begun.src !== src || !begun.paused) return;
      // Don't report an error while a new URL is being requested. The old URL has expired.
      if (isRenewing) return;
      // The browser also rejects `play` when the playback was paused at once, which is no failure.
      if (isAbortError(failure)) shouldPlay = false;
      giveUp();
    }
  }

  async function renewAndContinue(): Promise<void> {
    isRenewing = true;
    const renewed = await input.renew();
    isRenewing = false;
    if (!renewed) {
      // The request failed, but the old or another URL may still be playing.
      const isPaused = element?.paused;
      if (shouldPlay && isPaused) input.onFailure();
      shouldPlay &&= isPaused === false;
      return;
    }
    isClockWrong = isRecordingUrlExpiring(renewed);
    // If the URL has changed, `takeSource` continues playback after the next render. Otherwise, continue here.
    if (shouldPlay && element?.getAttribute('src') === renewed.download_url) await startElement();
  }

  async function play({ withNewUrl = false } = {}): Promise<void> {
    shouldPlay = true;
    hasRenewedAfterError = false;
    const { remote } = input;
    const needsRenewal = remote && (withNewUrl || isRecordingUrlExpiring(remote));
    await (needsRenewal ? renewAndContinue() : startElement());
  }

  function reset(): void {
    shouldPlay = false;
    hasRenewedAfterError = false;
    pendingPosition = undefined;
    position = 0;
    input.onChange({ current: 0, duration: undefined, playing: false });
  }

  function continueAtNewUrl(): void {
    if (element?.readyState !== HTMLMediaElement.HAVE_NOTHING) return;
    // If nothing has been played yet, leave `pendingPosition` undefined, so that playback begins at `input.start`.
    pendingPosition ??= position || undefined;
    if (shouldPlay) void startElement();
  }

  /** Returns to the start after the user has moved to a missing part of an incomplete file. */
  async function returnToStart(): Promise<void> {
    const { error } = element!;
    // Keep the position if there is no network: the playback can continue later.
    if ((await isSiteReachable()) && element?.error === error) showTime(0);
  }

  return {
    attach: (next: HTMLAudioElement | null): void => void (element = next),
    moveTo,
    play,

    /** Sets the current recording and callbacks. */
    update: (next: PlayerInput): void => void (input = next),

    /** Call this after the URL of the audio element has changed. */
    takeSource(): void {
      const isSameMoment = lastMomentId === input.momentId;
      lastMomentId = input.momentId;
      // The file of the same moment may be another one, for example after the recording device has uploaded its sound.
      if (isSameMoment) continueAtNewUrl();
      else reset();
    },

    moveToStart(): void {
      if ((element?.readyState ?? 0) >= HTMLMediaElement.HAVE_METADATA) moveTo(input.start);
    },

    toggle(): void {
      if (!element!.paused || (isRenewing && shouldPlay)) {
        shouldPlay = false;
        element!.pause();
        return;
      }
      // A new URL has been requested. Playback starts when the URL arrives.
      if (isRenewing) shouldPlay = true;
      else void play({ withNewUrl: element!.error !== null });
    },

    cycleRate(): void {
      const rate = nextPlaybackRate(element!.playbackRate);
      // Set the default speed, too, because the element returns to it when its URL changes.
      element!.defaultPlaybackRate = rate;
      element!.playbackRate = rate;
    },

    events: {
      onLoadedMetadata() {
        const target = pendingPosition ?? input.start;
        pendingPosition = undefined;
        if (target > 0) moveTo(target);
      },
      onDurationChange() {
        const { duration } = element!;
        if (Number.isFinite(duration)) input.onChange({ duration });
      },
      onTimeUpdate() {
        const { readyState, error, ended, currentTime } = element!;
        // Ignore the element's position while its URL is changing or after an error, because the position is wrong
        // then.
        const hasPosition = readyState >= HTMLMediaElement.HAVE_METADATA && !error;
        if (hasPosition && !ended) showTime(currentTime);
      },
      onPlay() {
        // Playback can also be resumed from outside the page, for example with headphones or after a phone call.
        if (!element!.paused) shouldPlay = true;
        hearAlone(element!);
        showPlaying(true);
      },
      onPause() {
        const { error, readyState, paused } = element!;
        // The system also pauses the element, for example when headphones are unplugged. Don't resume playback when the
        // URL changes.
        if (paused && !error && readyState > HTMLMediaElement.HAVE_NOTHING) shouldPlay = false;
        showPlaying(false);
      },
      onEnded() {
        shouldPlay = false;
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
        const hasExpired = isRecordingUrlExpiring(input.remote) && !isClockWrong;
        if (!hasRenewedAfterError || hasExpired) {
          hasRenewedAfterError = true;
          void renewAndContinue();
          return;
        }
        if (position === 0) {
          // The browser can't play the file even with a new URL, so it doesn't support the format.
          giveUp();
          return;
        }
        shouldPlay = false;
        element!.pause();
        void returnToStart();
      },
    },
  };
}
