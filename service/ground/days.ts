import { timestampFromDate } from '@bufbuild/protobuf/wkt';

export const dayMs = 24 * 60 * 60 * 1000;

/** The time in so many days; below zero, so many days ago. */
export const inDays = (days: number) => timestampFromDate(new Date(Date.now() + days * dayMs));

/** A time that is kept as text, for a message. */
export const timestampOf = (iso: string) => timestampFromDate(new Date(iso));
