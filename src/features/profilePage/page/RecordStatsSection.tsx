import { useEffect } from 'react';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { ActivityHeatmapSection } from '../activity/ActivityHeatmapSection.tsx';
import { WeeklyPanel } from '../activity/WeeklyPanel.tsx';

const fewDays = 5;

/** What the user recorded, this week and this year. */
export function RecordStatsSection() {
  const moments = useMomentStore((store) => store.moments);
  useEffect(() => {
    const { moments: known, listing, loadMoments } = useMomentStore.getState();
    if (known.length === 0 && !listing.loading) void loadMoments();
  }, []);
  return (
    <>
      <WeeklyPanel moments={moments} compactEmpty />
      <ActivityHeatmapSection refreshKey={moments.length} sparseBelow={fewDays} />
    </>
  );
}
