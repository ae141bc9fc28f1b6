/*
 * Hands a blob to the user under a file name, by a temporary link or through a plugin that takes
 * it in pieces. The plugin's export is a session: `begin` returns an ID, the slices follow in
 * order, `save` completes the file, and `discard` ends the session in any case.
 */
import { withUnloadWarning } from '#base/warnBeforeUnload.ts';
import { toBase64 } from './base64.ts';
import { safeFilename } from './filename.ts';
import { getMobilePlatform, getMobilePlugin, type MobilePlugins } from './mobile.ts';

type FileExport = MobilePlugins['FileExport'];

/**
 * A file of 300 KiB goes out as 128, 128 and 44 KiB. The length isn't a multiple of 3, so each
 * slice has to be decoded from Base64 on its own.
 */
const sliceLength = 128 * 1024;
const linkLifetimeMs = 60_000;

const findFileExport = (name: 'FileExport' | 'FileDownloads') =>
  getMobilePlugin(name, ['begin', 'append', 'save', 'discard']);

async function exportFile(plugin: FileExport, content: Blob, filename: string): Promise<void> {
  const { id } = await plugin.begin({ filename: safeFilename(filename), size: content.size });
  try {
    for (let start = 0; start < content.size; start += sliceLength) {
      const slice = await content.slice(start, start + sliceLength).arrayBuffer();
      await plugin.append({ id, data: toBase64(new Uint8Array(slice)) });
    }
    await plugin.save({ id });
  } finally {
    // A failure here is dropped, because it would otherwise replace the error that ended the
    // export.
    await plugin.discard({ id }).catch(() => undefined);
  }
}

function downloadFile(content: Blob, filename: string): void {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(content);
  link.download = filename;
  link.rel = 'noreferrer';
  document.body.append(link);
  link.click();
  link.remove();
  // The browser may still be reading the URL after the click, so it is revoked only later.
  setTimeout(() => URL.revokeObjectURL(link.href), linkLifetimeMs);
}

/** Saves a file for the user: as a download, or on iOS with the shell's file export. */
export async function saveFile(content: Blob, filename: string): Promise<void> {
  if (getMobilePlatform() !== 'ios') return downloadFile(content, filename);
  const plugin = findFileExport('FileExport') ?? findFileExport('FileDownloads');
  if (!plugin) throw new Error('Native file export is unavailable; update the iOS application');
  await withUnloadWarning(() => exportFile(plugin, content, filename));
}
