import {
  useId,
  useRef,
  type ComponentPropsWithRef,
  type CSSProperties,
  type ElementType,
  type ReactNode,
} from 'react';
import { cn } from '#ui/base/cn.ts';
import type { GlassShape } from './displacementMap.ts';
import { GlassFilter } from './GlassFilter.tsx';
import { useRefraction } from './useRefraction.ts';

export type GlassMaterial = 'regular' | 'soft' | 'clear';

export type GlassSurfaceProps<Tag extends ElementType = 'div'> = {
  as?: Tag;
  shape?: GlassShape;
  material?: GlassMaterial;
  /** The blur radius in pixels. The default depends on the material. */
  blur?: number | undefined;
  refraction?: boolean;
  /** How far the colours are split at the edge, as in a prism. 0 splits nothing. */
  dispersion?: number;
  /** Set if the parent element uses the filter, under this id. The filter then has the size of the parent. */
  parentFilterId?: string;
  className?: string | undefined;
  style?: CSSProperties | undefined;
  children?: ReactNode;
} & Omit<ComponentPropsWithRef<Tag>, 'as' | 'children' | 'className' | 'style'>;

/**
 * A translucent surface that blurs the content behind it. Browsers based on Chromium also distort this content, like a
 * lens.
 */
export function GlassSurface<Tag extends ElementType = 'div'>({
  as,
  shape = 'panel',
  material = 'regular',
  blur,
  refraction = true,
  dispersion = 0,
  parentFilterId,
  className,
  style,
  children,
  ...attributes
}: GlassSurfaceProps<Tag>) {
  const Element: ElementType = as ?? 'div';
  const optics = useRef<HTMLSpanElement>(null);
  const ownId = `glass-${useId().replaceAll(':', '')}`;
  const filterId = parentFilterId ?? ownId;
  // While the first lens is pending, the content behind the surface isn't blurred.
  const { lens, pending } = useRefraction(optics, {
    shape,
    fitsParent: parentFilterId !== undefined,
    isWanted: refraction && material !== 'soft',
  });

  return (
    <Element
      {...attributes}
      className={cn('vl-glass-surface', className)}
      data-shape={shape}
      data-material={material}
      data-refract={lens ? '' : undefined}
      data-lens={pending ? 'pending' : undefined}
      style={{
        ...style,
        '--vl-liquid-refraction': `url(#${filterId})`,
        ...(blur !== undefined && { '--vl-liquid-blur': `${blur}px` }),
      }}
    >
      {lens && (
        <GlassFilter
          id={filterId}
          lens={lens}
          shape={shape}
          blur={blur ?? usualBlur(shape, material)}
          dispersion={dispersion}
        />
      )}
      <span ref={optics} className="vl-glass-surface__optics" aria-hidden />
      {children}
    </Element>
  );
}

function usualBlur(shape: GlassShape, material: GlassMaterial) {
  if (material === 'clear') return 1.5;
  return shape === 'capsule' ? 2.5 : 6;
}
