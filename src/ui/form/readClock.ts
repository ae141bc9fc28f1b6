/** A time of the day as it is typed, "9:30" or "0930", as "09:30"; nothing for what is none yet. */
export function readClock(typed: string): string {
  const [, hour = '', minute = ''] = /^(\d{1,2})[:.]?([0-5]\d)$/.exec(typed.trim()) ?? [];
  return hour && Number(hour) < 24 ? `${hour.padStart(2, '0')}:${minute}` : '';
}
