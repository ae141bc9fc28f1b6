/*
 * Reads a day and an hour from an English request and returns them with the remaining text as the
 * title.
 */
import { zonedTime } from './zonedTime.ts';

export const capitalized = (text: string) => text.charAt(0).toUpperCase() + text.slice(1);

const words = /\b(?:at (\d{1,2})(?::(\d\d))? ?([ap]m\b)?|today|tomorrow)(?![\p{L}\d])/giu;

/** Takes the time out of "call Agnes tomorrow at 10:30". Without one it is ten o'clock tomorrow. */
export function readTime(text: string, timeZone: string) {
  const found = [...text.matchAll(words)];
  // The first match with digits sets the hour, so "today" in "today at 3 pm" is passed over here.
  const [, hour = '10', minute = '0', half] = found.find(([, digits]) => digits) ?? [];
  // "at 3 pm" gives 3 + 12 = 15, while 12 pm stays 12.
  const afternoon = half?.toLowerCase() === 'pm' && Number(hour) < 12 ? 12 : 0;
  const days = found.some(([word]) => word.toLowerCase() === 'today') ? 0 : 1;
  const at = (later: number) =>
    zonedTime(timeZone, days, (Number(hour) % 24) + afternoon + later, Number(minute) % 60);
  const title = text.replaceAll(words, '').replaceAll(/\s+/g, ' ');
  return {
    title: capitalized(title.trim().replace(/[.!?]$/, '')),
    isDated: found.length > 0,
    hour: (Number(hour) % 24) + afternoon,
    startAt: at(0),
    endAt: at(1),
  };
}
