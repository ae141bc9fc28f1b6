import { formatBytes } from '#i18n/formatBytes.ts';
import type { ProfileChatArtifact } from '../chat/records.ts';

type File = Pick<ProfileChatArtifact, 'name' | 'media_type'>;

/** The kinds of files with their extensions and media types. The first match counts. */
const kinds = [
  ['docx', /^docx$/, /wordprocessingml/],
  ['pdf', /^pdf$/, /^application\/pdf$/],
  ['pptx', /^pptx$/, /presentationml/],
  ['md', /^(md|markdown)$/, /^text\/(markdown|x-markdown$)/],
  ['html', /^html?$/, /^text\/html/],
] as const;

export type ArtifactKind = (typeof kinds)[number][0] | 'file';

export function artifactKind({ name, media_type }: File): ArtifactKind {
  const extension = /\.([a-z\d]+)$/.exec(name.toLowerCase())?.[1] ?? '';
  const type = media_type.toLowerCase();
  return (
    kinds.find(([, ending, media]) => ending.test(extension) || media.test(type))?.[0] ?? 'file'
  );
}

export const artifactTitle = ({
  title,
  name,
}: Pick<ProfileChatArtifact, 'title' | 'name'>): string => title || name;

/** Formats a file size, for example "1023 B", "2.0 KB" or "20 KB". Returns an empty text if the size is unknown. */
export const artifactSize = (bytes: number): string =>
  bytes > 0 ? formatBytes(bytes).replace(/(\d\d)[.,]\d K/, '$1 K') : '';
