/*
 * Generates the sample data for the home page relative to the current day, so that it never looks
 * old. The heatmap comes from a fixed arithmetic pattern, and the moments come from a short list
 * of texts, one per day going back from today.
 */
import type { ActivityHeatmap } from '#features/profilePage/activity/records.ts';
import { deviceTimeZone } from '#i18n/deviceTimeZone.ts';
import { isoDayKey } from '#i18n/isoDayKey.ts';
import { daysAfter } from '#i18n/isoDays.ts';
import { sampleMoment } from '../../sampleMoment.ts';

const conversations = [
  { title: '周末去哪里', summary: '周六上午去湿地看鸟，下雨就改去书店。' },
  { title: '产品讨论', summary: '先做好录音和工作模式的衔接，其他的下周再说。' },
  { title: '给妈妈的电话', summary: '她学会了视频通话，周日试一试。' },
  { title: '读书笔记', summary: '好的提问比答案更耐用。' },
];

/**
 * Returns local midnight as a UTC timestamp. At UTC+8 the text therefore names the previous date
 * at 16:00, and readers must convert it back to local time.
 */
function midnight(daysAgo: number): string {
  const day = new Date();
  day.setHours(0, 0, 0, 0);
  // `setDate` accepts zero and negative numbers and moves into the previous month. It also keeps
  // the time at local midnight when the clocks change, unlike subtracting 24 hours.
  day.setDate(day.getDate() - daysAgo);
  return day.toISOString();
}

/**
 * Takes the position in the list, not a date, and returns 0 to 4. Position 154 is divisible by 7
 * and gives 0; position 159 passes both tests and gives 159 % 4 + 1 = 4.
 */
const intensityOf = (day: number): number => (day % 7 === 0 || day % 5 === 1 ? 0 : (day % 4) + 1);

/** Returns sample moments, and the recorded time of each of the last `count` days. */
export function buildHomeDemoData(count = 160) {
  const today = isoDayKey(new Date());
  // Runs from oldest to newest. With 160 days, index 0 is 159 days ago and index 159 is today. An
  // intensity of 4 becomes 4 * 420 = 1680 seconds.
  const days = Array.from({ length: count }, (_, index) => {
    const intensity = intensityOf(index);
    return {
      day: daysAfter(today, index - count + 1),
      intensity,
      moment_count: intensity > 0 ? 1 : 0,
      recording_seconds: intensity * 420,
    };
  });
  const heatmap: ActivityHeatmap = {
    time_zone: deviceTimeZone(),
    days,
    active_days: days.filter(({ intensity }) => intensity > 0).length,
    total_recording_seconds: days.reduce((sum, day) => sum + day.recording_seconds, 0),
    longest_streak: 5,
  };
  const updated_at = new Date().toISOString();
  const moments = conversations.map((conversation, index) =>
    sampleMoment({
      ...conversation,
      id: index + 1,
      duration_sec: 1260,
      summary_run_id: String(index + 1),
      created_at: midnight(index),
      updated_at,
    }),
  );
  return { moments, heatmap };
}
