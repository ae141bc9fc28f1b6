/*
 * Draws an icon button with a decorative glass layer, which is hidden from screen readers, before
 * its children.
 */
import { cn } from '#ui/base/cn.ts';
import { IconButton, type IconButtonProps } from '#ui/base/IconButton.tsx';
import { GlassSurface } from '#ui/glass/GlassSurface.tsx';

const tones: Partial<Record<string, string>> = {
  danger: 'border-danger/40 bg-danger/8 text-danger',
  selected: 'border-accent/40 bg-accent/10 text-accent',
};

/** Returns the CSS classes for a tone. Every tone that isn't in `tones` gets the default colours. */
const glassToneClasses = (tone: string): string =>
  `border transition-colors ${tones[tone] ?? 'border-transparent text-accent hover:bg-raised/60'}`;

interface GlassIconButtonProps extends IconButtonProps {
  tone?: string;
  glassClassName?: string;
}

/**
 * Without a tone, the button gets no tone classes at all. An unknown tone still gets the default
 * colours from `glassToneClasses`. The tone's classes follow `className`, and `glassClassName`
 * styles only the glass layer.
 */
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
