import { formatDate, formatDateTime } from '#i18n/dates.ts';

/** Returns the formatted date, or the text itself if it isn't a date. */
export const formatSummaryDate = (value: string): string => formatDate(value) || value;

/** Returns the formatted date and time, or the text itself if it isn't a date. */
export const formatSummaryDateTime = (value: string): string => formatDateTime(value) || value;
