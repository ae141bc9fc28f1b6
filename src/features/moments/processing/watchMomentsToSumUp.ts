import { ifFree } from '#base/locks.ts';
import { repeatOnline } from '#base/repeatOnline.ts';
import { momentsToSumUp } from '#records/moments/momentsToSumUp.ts';

const interval = 30_000;

/** Sums up what was saved here without the service hearing of it, in one window alone. Returns what ends it. */
export const watchMomentsToSumUp = (): (() => void) =>
  repeatOnline(async () => {
    if (momentsToSumUp().length === 0) return;
    const { sumUpLeftMoments } = await import('./sumUp.ts');
    await ifFree('vorlane-moments-to-sum-up', sumUpLeftMoments);
  }, interval);
