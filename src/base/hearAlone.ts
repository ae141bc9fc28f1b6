let audiblePlayer: HTMLMediaElement | undefined;

/**
 * Pauses the previous player when another one has started. Without an argument, pauses any player, for example because
 * the microphone would record its sound.
 */
export function hearAlone(started?: HTMLMediaElement): void {
  if (audiblePlayer !== started) audiblePlayer?.pause();
  audiblePlayer = started;
}
