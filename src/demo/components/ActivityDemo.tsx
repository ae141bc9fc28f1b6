/*
 * Shows the activity cards with a generated year, so no account data is needed. The same sample
 * feeds the weekly review and the heatmap, while a second review card gets no data and an error,
 * to show its failed state. Choosing a day in the heatmap shows that day in a toast.
 */
import { ActivityHeatmapCard } from '#features/profilePage/activity/ActivityHeatmapCard.tsx';
import { daysAfter } from '#i18n/isoDays.ts';
import type { ActivityHeatmap } from '#features/profilePage/activity/records.ts';
import { WeeklyReviewCard } from './weeklyReview/WeeklyReviewCard.tsx';
import { weeklyReview } from '#features/profilePage/activity/weeklyReview.ts';
import { deviceTimeZone } from '#i18n/deviceTimeZone.ts';
import { isoDayKey } from '#i18n/isoDayKey.ts';
import { useToast } from '#ui/toast/useToast.ts';

/** Returns sample data for the last 364 days. */
function sampleYear(): ActivityHeatmap {
  // The days are counted back from today, so the newest comes first.
  const today = isoDayKey(new Date());
  const days = Array.from({ length: 364 }, (_, back) => {
    // Gives levels from 0 to 3 in a fixed pattern. Going back from today, the first days get 0, 1,
    // 2, 0, 0, 1, 2, 3.
    const intensity = back % 7 === 3 ? 0 : (back * 5) % 4;
    return {
      day: daysAfter(today, -back),
      moment_count: intensity,
      recording_seconds: intensity * 1500,
      intensity,
    };
  });
  // The totals are computed from the days, but the streak is a constant that matches the pattern:
  // every fourth day has level 0, so at most 3 active days are in a row. Changing the pattern can
  // make it wrong.
  return {
    time_zone: deviceTimeZone(),
    days,
    active_days: days.filter(({ intensity }) => intensity > 0).length,
    total_recording_seconds: days.reduce((sum, day) => sum + day.recording_seconds, 0),
    longest_streak: 3,
  };
}

export function ActivityDemo() {
  const show = useToast();
  const year = sampleYear();
  return (
    <div className="grid w-full max-w-3xl grid-cols-1 gap-8">
      <WeeklyReviewCard review={weeklyReview(year, [])} />
      <WeeklyReviewCard review={weeklyReview(undefined, [])} error={new Error()} />
      <ActivityHeatmapCard days={year.days} onSelectDay={(day) => void show(day, 'info')} />
    </div>
  );
}
