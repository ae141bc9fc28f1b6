import type { ComponentPropsWithRef, ElementType, ReactNode } from 'react';

export type GlassShape = 'panel' | 'capsule' | 'ellipse' | 'lens';
export type GlassMaterial = 'regular' | 'soft' | 'clear';

export type GlassSurfaceProps<Tag extends ElementType = 'div'> = {
  as?: Tag;
  shape?: GlassShape;
  material?: GlassMaterial;
  blur?: number | undefined;
  refraction?: boolean;
  dispersion?: number;
  parentFilterId?: string;
  children?: ReactNode;
} & Omit<ComponentPropsWithRef<Tag>, 'as' | 'children'>;

/** A translucent surface that blurs what lies behind it, and bends it where the browser can. */
export function GlassSurface<Tag extends ElementType = 'div'>({
  as,
  shape = 'panel',
  material = 'regular',
  blur: _blur,
  refraction: _refraction,
  dispersion: _dispersion,
  parentFilterId: _parentFilterId,
  className = '',
  children,
  ...attributes
}: GlassSurfaceProps<Tag>) {
  const Element: ElementType = as ?? 'div';
  return (
    <Element
      {...attributes}
      className={`vl-glass-surface ${className}`}
      data-shape={shape}
      data-material={material}
    >
      {children}
    </Element>
  );
}
