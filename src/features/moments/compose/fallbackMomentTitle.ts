import { truncate, cutWords } from '#base/truncate.ts';
import { t } from '#i18n/texts.ts';

const longestTitle = 24;

/** Keeps a short extension, by which the user knows the file. */
export function shortenFileName(name: string, max: number): string {
  if (name.length <= max) return name;
  const dot = name.lastIndexOf('.');
  const extension = dot > 0 && name.length - dot <= 8 ? name.slice(dot) : '';
  return `${truncate(name, Math.max(1, max - extension.length - 1))}…${extension}`;
}

/** What a moment is called that the user gave no title: its first words, its file or link, else what it is. */
export function fallbackMomentTitle(text: string, name: string, modeLabel: string): string {
  const words = truncate(text.trim(), 200).normalize().split(/\s+/).join(' ');
  return (
    cutWords(words, longestTitle) ||
    // A Mac names its files in parts of letters, and could be cut between them.
    shortenFileName(name.normalize().replace(/^https?:\/\//, ''), longestTitle) ||
    modeLabel + t('record.fallbackTitleSuffix')
  );
}
