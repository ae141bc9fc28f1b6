/*
 * Selects or counts the moments since midnight on Monday.
 */
import type { Moment } from '#models/moments/moment.ts';
import { momentTime } from './newestMoments.ts';

/** Those since Monday, by the clock of the device. */
export function thisWeekMoments(moments: Moment[]): Moment[] {
  const monday = new Date();
  // On a Sunday, (0 + 6) % 7 goes back six days.
  monday.setDate(monday.getDate() - ((monday.getDay() + 6) % 7));
  monday.setHours(0, 0, 0, 0);
  return moments.filter((moment) => momentTime(moment) >= monday.getTime());
}

export const weekMomentCount = (moments: Moment[]): number => thisWeekMoments(moments).length;
