/*
 * Shows a card with the weekly panel above the heatmap, both fed from the moments in the shared
 * store. It starts loading them itself if the store is still empty.
 */
import { useEffect } from 'react';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { useTranslation } from '#texts/texts.ts';
import { ActivityHeatmapSection } from '../activity/ActivityHeatmapSection.tsx';
import { WeeklyPanel } from '../activity/WeeklyPanel.tsx';

/**
 * Passed to the heatmap as its `sparseBelow` limit, next to the number of moments.
 */
const fewDays = 5;

/** What the user recorded, this week and this year. */
export function RecordStatsSection() {
  const { t } = useTranslation();
  const moments = useMomentStore((store) => store.moments);
  useEffect(() => {
    const { moments: known, listing, loadMoments } = useMomentStore.getState();
    // Skips the request if moments are already there or a load is running. A user without moments
    // causes a new request on each mount.
    if (known.length === 0 && !listing.loading) void loadMoments();
  }, []);
  return (
    <section
      aria-label={t('ui2.shellPages.home.statsTitle')}
      className="vl-card grid grid-cols-1 gap-8 p-4"
    >
      <WeeklyPanel moments={moments} compactEmpty />
      <ActivityHeatmapSection momentCount={moments.length} sparseBelow={fewDays} />
    </section>
  );
}
