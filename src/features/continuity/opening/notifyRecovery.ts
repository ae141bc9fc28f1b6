/** On the window: an interrupted recording may be finished now. */
export const continuityRecoveryEvent = 'vorlane:recording-continuity-recovery';

export const notifyContinuityRecovery = (): void =>
  void window.dispatchEvent(new Event(continuityRecoveryEvent));
