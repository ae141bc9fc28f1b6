import { PersonIcon } from '#ui/icons/icons.ts';
import { avatarGlyphText } from './avatarGlyphText.ts';

interface AvatarGlyphProps {
  name: string;
  /** The size of the icon that is shown for a person without a name. */
  size?: number;
  strokeWidth?: number;
  fontSize?: number;
}

export function AvatarGlyph({ name, size = 16, strokeWidth = 1.8, fontSize }: AvatarGlyphProps) {
  const text = avatarGlyphText(name);
  if (!text) return <PersonIcon size={size} strokeWidth={strokeWidth} />;
  return (
    <span className="vl-avatar__glyph" style={{ fontSize }} aria-hidden>
      {text}
    </span>
  );
}
