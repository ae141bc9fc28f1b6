/** A time of the day as it may be typed: "9:30", "09.30" or "0930". */
export const clockPattern = String.raw`([01]?\d|2[0-3])[:.]?([0-5]\d)`;

const clock = new RegExp(`^${clockPattern}$`);

/** A time that was typed, as "09:30"; nothing for what is none yet. */
export function readClock(typed: string): string {
  const [, hour, minute] = clock.exec(typed) ?? [];
  return hour ? `${hour.padStart(2, '0')}:${minute}` : '';
}
