import { t } from '#texts/texts.ts';

const longestTitle = 24;

/** The beginning of a text. A character that would be cut in half is left out. */
export const beginningOf = (text: string, length: number): string =>
  text.slice(0, length).replace(/[\uD800-\uDBFF]$/, '');

/** Keeps a short extension, by which the user knows the file. */
export function shortenFileName(name: string, max: number): string {
  if (name.length <= max) return name;
  const dot = name.lastIndexOf('.');
  const extension = dot > 0 && name.length - dot <= 8 ? name.slice(dot) : '';
  return `${beginningOf(name, Math.max(1, max - extension.length - 1))}…${extension}`;
}

/** What a moment is called that the user gave no title: its first words, its file or link, else what it is. */
export function fallbackMomentTitle(text: string, name: string, modeLabel: string): string {
  const words = beginningOf(text.trim(), 200).split(/\s+/).join(' ');
  return (
    beginningOf(words, longestTitle) ||
    shortenFileName(name.replace(/^https?:\/\//, ''), longestTitle) ||
    modeLabel + t('record.fallbackTitleSuffix')
  );
}
