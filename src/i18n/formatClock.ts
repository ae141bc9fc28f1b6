import { twoDigits } from './twoDigits.ts';

/** Formats a duration as players show it: "4:07", "1:02:05", or "62:05" without hours. */
export function formatClock(seconds: number, { hours = true } = {}): string {
  const whole = Number.isFinite(seconds) ? Math.max(0, Math.floor(seconds)) : 0;
  const minutes = Math.floor(whole / 60);
  const rest = twoDigits(whole % 60);
  if (!hours || minutes < 60) return `${minutes}:${rest}`;
  return `${Math.floor(minutes / 60)}:${twoDigits(minutes % 60)}:${rest}`;
}
