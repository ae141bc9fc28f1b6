import { cn } from '#ui/base/cn.ts';
import { IconButton, type IconButtonProps } from '#ui/base/IconButton.tsx';
import { GlassSurface } from '#ui/glass/GlassSurface.tsx';

const tones: Partial<Record<string, string>> = {
  danger: 'border-danger/40 bg-danger/8 text-danger',
  selected: 'border-accent/40 bg-accent/10 text-accent',
};

/** The colours of a button on glass; any other tone is the quiet one. */
const glassToneClasses = (tone: string): string =>
  `border transition-colors ${tones[tone] ?? 'border-transparent text-accent hover:bg-raised/60'}`;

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
