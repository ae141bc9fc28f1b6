/*
 * Names attachments whose download gives no file name, and decides which ones open as text.
 */
import type { MomentSource } from '#models/moments/moment.ts';
import { isTextFileSource } from '#models/moments/textSource.ts';
import type { AttachmentDownload } from './attachmentRefreshDelay.ts';

const fallbackNames: Partial<Record<MomentSource['type'], string>> = { image: 'Image', pdf: 'PDF' };

export const attachmentFallbackName = ({ type }: MomentSource, fallback: string): string =>
  fallbackNames[type] ?? fallback;

/** Whether the attachment is a text that is short enough for the preview. */
export function isPreviewable(source: MomentSource, download: AttachmentDownload): boolean {
  if (source.type !== 'file' || !download) return false;
  const { filename, size_bytes } = download.asset;
  const isText = isTextFileSource(source) || /\.(md|markdown|txt)$/i.test(filename);
  // The limit is inclusive: 2,097,152 bytes still open in the preview, and one byte more turns the
  // attachment into a download.
  return isText && size_bytes <= 2 * 1024 ** 2;
}
