/*
 * Looks up the icon for a moment type and renders it hidden from assistive technology.
 */
import type { MomentType } from '#models/moments/moment.ts';
import {
  FileTextIcon,
  type IconComponent,
  ImageIcon,
  LinkIcon,
  MessageCircleIcon,
  NotebookPenIcon,
  RssIcon,
  SparklesIcon,
} from '#ui/icons/icons.ts';

/**
 * The `Record` type requires an entry for each `MomentType`, so a new type without an icon fails
 * the type check.
 */
const icons: Record<MomentType, IconComponent> = {
  conversation: MessageCircleIcon,
  note: NotebookPenIcon,
  image: ImageIcon,
  file: FileTextIcon,
  link: LinkIcon,
  feed: RssIcon,
  reflection: SparklesIcon,
  multimodal: FileTextIcon,
};

/** Renders the standard icon for the type of a moment. */
export function MomentTypeGlyph({ type, size = 13 }: { type: MomentType; size?: number }) {
  const Icon = icons[type];
  return <Icon size={size} aria-hidden />;
}
