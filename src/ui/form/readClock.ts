/**
 * Matches a time of day as users type it: "9:30", "0930", "14 h 30", "14h", "2.30 pm", "2 pm", or with the full-width
 * digits of a Japanese keyboard.
 */
export const clockPattern = String.raw`\s*([01０１]?[\d０-９]|[2２][0-3０-３])\s?(?:[:.hH：．]?\s?([0-5０-５][\d０-９])|[hH]|(?=[aApP]))\s?([aApP]\.?\s?[mM]\.?)?\s*`;

const clock = new RegExp(`^${clockPattern}$`);

/** Returns a typed time in the form "09:30", or an empty text if the typed text isn't a valid time. */
export function readClock(typed: string): string {
  const [, hour, minute = '00', half] = clock.exec(typed) ?? [];
  if (!hour) return '';
  const shown = Number(hour.normalize('NFKC'));
  const isOfHalfDay = half !== undefined && shown <= 12;
  const hours = isOfHalfDay ? (shown % 12) + (/^p/i.test(half) ? 12 : 0) : shown;
  return `${String(hours).padStart(2, '0')}:${minute.normalize('NFKC')}`;
}
