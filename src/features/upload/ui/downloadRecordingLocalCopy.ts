/*
 * Saves a recording where the user can find it. In the shell on a platform other than iOS, the
 * file is written piece by piece through a native target, and elsewhere saveFile takes it whole.
 * Failures of saving are reported with one translated message.
 */
import { buildConfig } from '#base/buildConfig.ts';
import {
  permissionConfirmTexts,
  requestStoragePermission,
} from '#features/microphone/devices/permissions.ts';
import { createNativeLocalRecordingFile } from '#features/microphone/native/localFile.ts';
import { saveFile } from '#hosts/fileDownload.ts';
import { getMobilePlatform } from '#hosts/mobile.ts';
import { t } from '#i18n/texts.ts';

/**
 * In bytes. A file of 600 KiB is appended as slices of 256, 256 and 88 KiB.
 */
const sliceLength = 256 * 1024;

const downloadFailed = () => new Error(t('timeline.queue.downloadFailed'));

async function writeToPhone(file: File): Promise<string> {
  const { outcome } = await requestStoragePermission(permissionConfirmTexts('storage'));
  const target = outcome === 'granted' && createNativeLocalRecordingFile(file.name, file.type);
  if (!target) throw downloadFailed();
  try {
    for (let start = 0; start < file.size; start += sliceLength)
      await target.append(file.slice(start, start + sliceLength));
    const path = await target.finalize();
    // Thrown inside the try block, so a missing path also discards the target.
    if (!path) throw downloadFailed();
    return path;
  } catch (failure) {
    await target.discard();
    throw failure;
  }
}

/** Saves a recording as a file for the user. On Android, returns the path of the file. */
export async function downloadRecordingLocalCopy(file: File): Promise<string | undefined> {
  if (buildConfig.target === 'shell' && getMobilePlatform() !== 'ios') return writeToPhone(file);
  try {
    await saveFile(file, file.name);
  } catch {
    throw downloadFailed();
  }
  return undefined;
}
