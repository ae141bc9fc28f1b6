import { twoDigits } from '#i18n/twoDigits.ts';

/** Formats a duration as "hh:mm:ss". */
export const formatElapsed = (seconds: number): string =>
  [seconds / 3600, (seconds / 60) % 60, seconds % 60]
    .map((value) => twoDigits(Math.floor(value)))
    .join(':');
