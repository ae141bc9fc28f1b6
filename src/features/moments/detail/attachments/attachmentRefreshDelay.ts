import type { MomentRecording } from '#models/moments/recording.ts';

/** An attachment with its temporary download URL. Undefined if the URL couldn't be loaded. */
export type AttachmentDownload = MomentRecording | undefined;

/** Returns after how many milliseconds to load the download URLs again, or undefined if they don't expire. */
export function attachmentRefreshDelay(
  downloads: readonly AttachmentDownload[],
  now = Date.now(),
): number | undefined {
  const ends = downloads
    .map((download) => Date.parse(download?.expires_at ?? ''))
    .filter((end) => !Number.isNaN(end));
  if (ends.length > 0) return Math.max(1000, Math.min(...ends) - 60_000 - now);
  return downloads.includes(undefined) ? 30_000 : undefined;
}
