import { mediaExtensions } from '#models/assets/uploadMimeType.ts';
import { t } from '#i18n/texts.ts';
import { sanitizeFileName } from './textDocument.ts';

/** Returns the name of an exported file, without its extension. */
export function exportFileName(title: string, content: 'summary' | 'transcript'): string {
  // The title of an imported moment is the name of its file, so remove the extension.
  const ending = mediaExtensions.find((each) => title.toLowerCase().endsWith(each)) ?? '';
  const name = sanitizeFileName(title.slice(0, title.length - ending.length));
  return content === 'summary' ? name : `${name} – ${t('detail.transcriptTab')}`;
}
