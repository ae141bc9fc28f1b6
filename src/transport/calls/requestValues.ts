import { type Timestamp, timestampFromDate } from '@bufbuild/protobuf/wkt';
import { randomUuid } from '#base/random.ts';
import { t } from '#i18n/texts.ts';

/** The largest number of translation languages that the service accepts in one request. */
export const maxRequestLanguages = 5;

/** Returns undefined if the text is missing, empty or no date. */
export function dateTextToTimestamp(text?: string | null): Timestamp | undefined {
  const date = new Date(text || Number.NaN);
  return Number.isNaN(date.getTime()) ? undefined : timestampFromDate(date);
}

/** Returns the etag, or throws if it is missing. An update without an etag could overwrite changes of other users. */
export function requireEtag(etag?: string): string {
  if (!etag) throw new Error(t('conference.manage.staleEtag'));
  return etag;
}

/** Returns a new idempotency key. The service carries out requests with the same key only once. */
export const asNewRequest = () => ({ idempotency: { key: randomUuid() } });

/**
 * Returns the idempotency key for attaching an uploaded recording to its moment. The key is the same for every attempt,
 * so that the recording is attached only once.
 */
export const assetSourceIdempotencyKey = (
  momentId: number | string,
  assetId: number | string,
): string => `moment-${momentId}-asset-${assetId}`;
