import { cn } from '#ui/base/cn.ts';
import { IconButton, type IconButtonProps } from '#ui/base/IconButton.tsx';
import { GlassSurface } from '#ui/glass/GlassSurface.tsx';
import { glassToneClasses } from './glassToneClasses.ts';

interface GlassIconButtonProps extends IconButtonProps {
  tone?: string;
  glassClassName?: string;
}

/** A glyph on a small piece of glass. */
export function GlassIconButton({
  tone,
  glassClassName = 'vl-button-glass',
  className,
  children,
  ...attributes
}: GlassIconButtonProps) {
  return (
    <IconButton {...attributes} className={cn(className, tone && glassToneClasses(tone))}>
      <GlassSurface as="span" className={glassClassName} aria-hidden />
      {children}
    </IconButton>
  );
}
