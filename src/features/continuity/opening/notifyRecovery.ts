/** An event on `window`. The recovery loop then checks at once whether it can finish an interrupted recording. */
export const continuityRecoveryEvent = 'vorlane:recording-continuity-recovery';

export const notifyContinuityRecovery = (): void =>
  void window.dispatchEvent(new Event(continuityRecoveryEvent));
