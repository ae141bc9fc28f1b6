import { ifFree } from '#base/locks.ts';
import { pollWhileOnline } from '#base/pollWhileOnline.ts';
import { pendingSummaries } from '#models/moments/pendingSummaries.ts';
import { onNewMoment } from '#models/moments/newMoments.ts';

const interval = 30_000;

async function sumUpWhatIsLeft(): Promise<void> {
  if (pendingSummaries().length === 0) return;
  const { sumUpLeftMoments } = await import('./requestSummary.ts');
  await ifFree('vorlane-moments-to-sum-up', sumUpLeftMoments);
}

/** Sums up what was saved here without the service hearing of it, in one window alone. Returns what ends it. */
export function watchPendingSummaries(): () => void {
  const stops = [
    pollWhileOnline(sumUpWhatIsLeft, interval),
    // What fails now has its turn again.
    onNewMoment(() => void sumUpWhatIsLeft().catch(() => {})),
  ];
  return () => stops.forEach((stop) => stop());
}
