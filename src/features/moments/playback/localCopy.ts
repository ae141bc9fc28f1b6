import { getLocalRecordingStore } from '#hosts/desktop/recordingStore.ts';
import { makeSeekable } from './makeSeekable.ts';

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

/** Returns the copy of a moment's recording on this device, or undefined if there is none or it can't be read. */
export async function findLocalCopy(
  momentId: number,
  userId?: number,
): Promise<PlaybackSource | undefined> {
  try {
    // If the folder for recordings is missing, the copy may be in IndexedDB instead.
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

/** Frees the memory of a copy that was loaded into a blob URL. */
export function releaseLocalCopy(copy?: PlaybackSource): void {
  if (copy?.url.startsWith('blob:')) URL.revokeObjectURL(copy.url);
}
