import { truncate } from '#base/truncate.ts';
import { t } from '#i18n/texts.ts';
import { longestMadeTitle, titleFromText } from '#models/moments/titleFromText.ts';

/** Shortens a file name, but keeps a short extension, because it shows the type of the file. */
export function shortenFileName(name: string, max: number): string {
  if (name.length <= max) return name;
  const dot = name.lastIndexOf('.');
  const extension = dot > 0 && name.length - dot <= 8 ? name.slice(dot) : '';
  return `${truncate(name, Math.max(1, max - extension.length - 1))}…${extension}`;
}

/** Returns a title for a moment without one: its first words, the name of its file or link, or else its type. */
export function fallbackMomentTitle(text: string, name: string, modeLabel: string): string {
  return (
    titleFromText(text) ||
    // macOS stores an accented letter in a file name as two characters. `normalize` joins them, so that the cut can't
    // separate them.
    shortenFileName(name.normalize().replace(/^https?:\/\//, ''), longestMadeTitle) ||
    modeLabel + t('record.fallbackTitleSuffix')
  );
}
