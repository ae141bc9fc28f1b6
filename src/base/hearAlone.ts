let heard: HTMLMediaElement | undefined;

/**
 * Pauses whatever was playing before `started`. Without an argument it pauses everything, for example because the
 * microphone would record it.
 */
export function hearAlone(started?: HTMLMediaElement): void {
  if (heard !== started) heard?.pause();
  heard = started;
}
