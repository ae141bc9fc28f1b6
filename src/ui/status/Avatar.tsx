import '#unbuilt.ts';
import { cn } from '#ui/base/cn.ts';
import { PersonIcon } from '#ui/icons/icons.ts';

interface AvatarProps {
  name: string;
  src?: string;
  size?: number;
  className?: string;
}

/** A person as a picture, or as a short glyph. */
export const Avatar = ({ name, src, size = 38, className }: AvatarProps) => (
  <span
    title={name}
    className={cn(
      'vl-avatar grid shrink-0 place-items-center overflow-hidden rounded-full bg-surface text-muted',
      className,
    )}
    style={{ width: size, height: size }}
  >
    {src ? (
      <img src={src} alt="" className="size-full object-cover" />
    ) : (
      <PersonIcon size={size * 0.6} />
    )}
  </span>
);
