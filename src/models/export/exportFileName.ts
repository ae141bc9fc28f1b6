import { mediaExtensions } from '#models/assets/uploadMimeType.ts';
import { sanitizeFileName } from './textDocument.ts';

/** Turns the title of a moment into a file name without an extension. */
export function exportFileName(title: string): string {
  // The title of an imported moment is the name of its file, so remove the extension.
  const ending = mediaExtensions.find((each) => title.toLowerCase().endsWith(each)) ?? '';
  return sanitizeFileName(title.slice(0, title.length - ending.length));
}
