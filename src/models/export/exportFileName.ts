import { mediaExtensions } from '#models/assets/uploadMimeType.ts';
import { t } from '#i18n/texts.ts';
import { sanitizeFileName } from './textDocument.ts';

/** What a file that is made of a moment is called, without its ending. */
export function exportFileName(title: string, content: 'summary' | 'transcript'): string {
  // Whoever brings "talk.mp3" has a moment of that name.
  const ending = mediaExtensions.find((each) => title.toLowerCase().endsWith(each)) ?? '';
  const name = sanitizeFileName(title.slice(0, title.length - ending.length));
  return content === 'summary' ? name : `${name} – ${t('detail.transcriptTab')}`;
}
