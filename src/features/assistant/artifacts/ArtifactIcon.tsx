/*
 * Draws the icon for a kind of file by a plain lookup in one table.
 */
import {
  FileCodeIcon,
  FileIcon,
  FileTextIcon,
  FileTypeIcon,
  GlobeIcon,
  PresentationIcon,
} from '#ui/icons/icons.ts';
import type { ArtifactKind } from './artifactKind.ts';

/**
 * Needs an entry for each ArtifactKind, including the fallback "file".
 */
const icons = {
  docx: FileTextIcon,
  pdf: FileTypeIcon,
  pptx: PresentationIcon,
  md: FileCodeIcon,
  html: GlobeIcon,
  file: FileIcon,
};

export function ArtifactIcon({ kind, size = 20 }: { kind: ArtifactKind; size?: number }) {
  const Icon = icons[kind];
  return <Icon size={size} className="shrink-0 text-accent" />;
}
