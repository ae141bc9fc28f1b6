import { getLocalRecordingStore } from '#hosts/desktop/recordingStore.ts';
import { makeSeekable } from './makeSeekable.ts';

/** What a player plays: an address, and what is known of the file behind it. */
export interface PlaybackSource {
  url: string;
  filename: string;
  durationSec?: number;
}

interface KeptFile {
  file: File;
  durationSec?: number;
}

async function findKeptFile(userId: number, momentId: number): Promise<KeptFile | undefined> {
  const { findSoundOfMoment } = await import('#features/upload/copies/soundOfMoment.ts');
  return findSoundOfMoment(userId, momentId);
}

/** The recording of a moment as far as this device holds it. A copy that cannot be read counts as none. */
export async function findLocalCopy(
  momentId: number,
  userId?: number,
): Promise<PlaybackSource | undefined> {
  try {
    // The folder may not be there. What was recorded then lies elsewhere on this device.
    const inFolder = getLocalRecordingStore()?.playbackForMoment(momentId);
    const filed = await inFolder?.catch(() => null);
    if (filed) return filed;
    const kept = userId === undefined ? undefined : await findKeptFile(userId, momentId);
    if (!kept) return undefined;
    const { file, durationSec } = kept;
    const url = URL.createObjectURL(await makeSeekable(file));
    return { url, filename: file.name, durationSec };
  } catch {
    return undefined;
  }
}

/** Frees the memory behind an address that was made for a copy. */
export function releaseLocalCopy(copy?: PlaybackSource): void {
  if (copy?.url.startsWith('blob:')) URL.revokeObjectURL(copy.url);
}
