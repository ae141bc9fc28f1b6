/** In the order in which the speed button goes through them. */
const playbackRates = [1, 1.25, 1.5, 1.75, 2, 0.5, 0.75];

export const nextPlaybackRate = (rate: number): number =>
  playbackRates[(playbackRates.indexOf(rate) + 1) % playbackRates.length]!;
