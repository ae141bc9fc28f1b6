/*
 * Draws a small muted icon for the type of a moment, looked up in a partial map, with a plain file
 * icon when the map lacks the type.
 */
import type { MomentType } from '#records/moments/moment.ts';
import { FileIcon, FileTextIcon, type IconComponent, ImageIcon, MicIcon } from '#ui/icons/icons.ts';

const icons: Partial<Record<MomentType, IconComponent>> = {
  conversation: MicIcon,
  image: ImageIcon,
  note: FileTextIcon,
  reflection: FileTextIcon,
};

/** What kind of moment is filed. */
export function KnowledgeMomentGlyph({ type }: { type: MomentType }) {
  const Icon = icons[type] ?? FileIcon;
  return <Icon size={17} className="mt-0.5 shrink-0 text-muted" aria-hidden />;
}
