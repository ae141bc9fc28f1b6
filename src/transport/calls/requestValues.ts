import { randomUuid } from '#base/random.ts';
import { t } from '#i18n/texts.ts';
import { type Timestamp, timestampFromDate } from '@bufbuild/protobuf/wkt';

/** How many languages a request may ask translations for. */
export const maxRequestLanguages = 5;

/** Nothing for a text that is absent, empty or no date. */
export function dateTextToTimestamp(text?: string | null): Timestamp | undefined {
  const date = new Date(text || Number.NaN);
  return Number.isNaN(date.getTime()) ? undefined : timestampFromDate(date);
}

/** An update without the etag of what the user saw would overwrite what others wrote. */
export function requireEtag(etag?: string): string {
  if (!etag) throw new Error(t('conference.manage.staleEtag'));
  return etag;
}

/** Marks a request as one of its own, which the service carries out once however often it arrives. */
export const asNewRequest = () => ({ idempotency: { key: randomUuid() } });

/** The same for every attempt to attach an uploaded recording to its moment, so that it is attached once. */
export const assetSourceIdempotencyKey = (
  momentId: number | string,
  assetId: number | string,
): string => `moment-${momentId}-asset-${assetId}`;
