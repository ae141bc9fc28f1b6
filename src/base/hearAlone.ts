let heard: HTMLMediaElement | undefined;

/** Pauses what the user has listened to until now: nobody follows two voices at once, and a microphone hears what plays. */
export function hearAlone(started?: HTMLMediaElement): void {
  if (heard !== started) heard?.pause();
  heard = started;
}
