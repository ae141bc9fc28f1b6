/*
 * Wraps two icons with a default size of 18 and hides them from assistive technology.
 */
import { FileTextIcon, LinkIcon } from '#ui/icons/icons.ts';

interface ModeGlyphProps {
  size?: number;
}

/** A text with files. */
export const MultimodalModeGlyph = ({ size = 18 }: ModeGlyphProps) => (
  <FileTextIcon size={size} aria-hidden />
);

export const LinkModeGlyph = ({ size = 18 }: ModeGlyphProps) => (
  <LinkIcon size={size} aria-hidden />
);
