import type { MomentRecording } from '#models/moments/recording.ts';

/** A file of a moment with an address that works for a while; nothing where none could be had. */
export type AttachmentDownload = MomentRecording | undefined;

/** The longest that a timer can wait. */
const longest = 2 ** 31 - 1;

/** In how many milliseconds the addresses must be asked for again, if ever. */
export function attachmentRefreshDelay(
  downloads: readonly AttachmentDownload[],
  now = Date.now(),
): number | undefined {
  const ends = downloads
    .map((download) => Date.parse(download?.expires_at ?? ''))
    .filter((end) => !Number.isNaN(end));
  if (ends.length > 0) return Math.min(Math.max(1000, Math.min(...ends) - 60_000 - now), longest);
  return downloads.includes(undefined) ? 30_000 : undefined;
}
