import type { ReactNode } from 'react';

interface EdgeProps {
  id: string;
  /** How far the edge may extend beyond the shape, in percent of the shape's size. */
  reach: number;
  frequency: string;
  octaves: number;
  seed: number;
  scale: number;
  children?: ReactNode;
}

/** Defines a filter that makes the edge of a shape irregular, as on paper or stone. */
const Edge = ({ id, reach, frequency, octaves, seed, scale, children }: EdgeProps) => (
  <filter
    id={id}
    x={`-${reach}%`}
    y={`-${reach}%`}
    width={`${100 + 2 * reach}%`}
    height={`${100 + 2 * reach}%`}
    colorInterpolationFilters="sRGB"
  >
    <feTurbulence
      type="fractalNoise"
      baseFrequency={frequency}
      numOctaves={octaves}
      seed={seed}
      result="noise"
    />
    <feDisplacementMap
      in="SourceGraphic"
      in2="noise"
      scale={scale}
      xChannelSelector="R"
      yChannelSelector="G"
    />
    {children}
  </filter>
);

/** Defines the filters for brushed, washed, torn and carved shapes. The element itself is invisible. */
export const InkFilterDefs = () => (
  <svg className="ik-defs" width={0} height={0} aria-hidden focusable="false">
    <Edge id="ik-nib" reach={30} frequency="0.42" octaves={2} seed={9} scale={1.35}>
      <feGaussianBlur stdDeviation={0.3} />
      <feComponentTransfer>
        <feFuncA type="linear" slope={1.5} intercept={-0.06} />
      </feComponentTransfer>
    </Edge>
    <Edge id="ik-diffuse" reach={45} frequency="0.021 0.028" octaves={4} seed={23} scale={24}>
      <feGaussianBlur stdDeviation={0.75} />
    </Edge>
    <Edge id="ik-deckle" reach={8} frequency="0.004 0.016" octaves={3} seed={41} scale={3} />
    <Edge id="ik-seal" reach={25} frequency="0.16" octaves={3} seed={17} scale={2.2} />
  </svg>
);
