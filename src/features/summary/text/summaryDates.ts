import { formatDate, formatDateTime } from '#i18n/dates.ts';

/** The date, or the text itself when it tells none. */
export const formatSummaryDate = (value: string): string => formatDate(value) || value;

/** The date and the time, or the text itself when it tells none. */
export const formatSummaryDateTime = (value: string): string => formatDateTime(value) || value;
