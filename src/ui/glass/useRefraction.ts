import { type RefObject, useLayoutEffect, useState } from 'react';
import { whenIdle } from '#base/whenIdle.ts';
import { useSkinContext } from '#ui/palette/skinContext.ts';
import { isChromiumBrowser } from './browser.ts';
import type { GlassShape } from './displacementMap.ts';
import { followRefraction, type Refraction } from './refraction.ts';

interface RefractionOptions {
  shape: GlassShape;
  /** Whether the lens has the size of the surface's parent element. */
  fitsParent: boolean;
  isWanted: boolean;
}

/** Returns the lens for a glass surface, if the browser and the skin support it. `optics` is a child of the surface. */
export function useRefraction(
  optics: RefObject<HTMLElement | null>,
  { shape, fitsParent, isWanted }: RefractionOptions,
): Refraction {
  const { skinId } = useSkinContext();
  const refracts = isWanted && skinId === 'default' && isChromiumBrowser();
  const [refraction, setRefraction] = useState<Refraction>({});

  useLayoutEffect(() => {
    if (!refracts) return undefined;
    const surface = optics.current!.parentElement!;
    const measured = fitsParent ? surface.parentElement! : surface;
    // Calculating the distortion takes some milliseconds. The surface can be used without it, so wait until the browser
    // is idle.
    let stop = whenIdle(() => {
      stop = followRefraction(measured, shape, fitsParent, setRefraction);
    });
    return () => {
      stop();
      setRefraction({});
    };
  }, [optics, refracts, fitsParent, shape]);

  return refraction;
}
