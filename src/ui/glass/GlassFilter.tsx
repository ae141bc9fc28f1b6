import type { SVGProps } from 'react';
import { dispersionChannels } from './constants.ts';
import type { GlassShape } from './displacementMap.ts';
import type { GlassLens } from './lensCache.ts';

export interface GlassFilterProps {
  id: string;
  lens: GlassLens;
  shape: GlassShape;
  blur: number;
  /** How far the colours are split at the edge, as in a prism. 0 splits nothing. */
  dispersion: number;
}

/** Keeps only the vertical distortion: a red of 0.5 moves nothing sideways. */
const onlyVertical = '0 0 0 0 0.5  0 1 0 0 0  0 0 1 0 0  0 0 0 0 1';
/** Turns blue, the nearness to the edge, into opacity. */
const blueAsOpacity = '0 0 0 0 0  0 0 0 0 0  0 0 0 0 0  0 0 1 0 0';

/** Adds the colours of two images. */
const add = { operator: 'arithmetic', k1: 0, k2: 1, k3: 1, k4: 0 } as const;

/** Moves the pixels of the blurred content as the colours of the lens say. */
type Bend = Pick<
  SVGProps<SVGFEDisplacementMapElement>,
  'in' | 'in2' | 'xChannelSelector' | 'yChannelSelector'
>;

/** The SVG filter that distorts the content behind a glass surface, like a lens. */
export function GlassFilter({ id, lens, shape, blur, dispersion }: GlassFilterProps) {
  const { map, width, height, scale } = lens;
  const upright = shape === 'capsule';
  const bend: Bend = {
    in: 'body',
    in2: upright ? 'uprightLens' : 'lens',
    xChannelSelector: 'R',
    yChannelSelector: 'G',
  };
  return (
    <svg className="absolute size-0" aria-hidden focusable="false">
      <filter
        id={id}
        filterUnits="userSpaceOnUse"
        x="0"
        y="0"
        width={width}
        height={height}
        colorInterpolationFilters="sRGB"
      >
        <feImage
          href={map}
          x="0"
          y="0"
          width={width}
          height={height}
          preserveAspectRatio="none"
          result="lens"
        />
        {upright && <feColorMatrix in="lens" values={onlyVertical} result="uprightLens" />}
        <feGaussianBlur in="SourceGraphic" stdDeviation={blur} edgeMode="duplicate" result="body" />
        {dispersion === 0 ? (
          <feDisplacementMap {...bend} scale={scale} />
        ) : (
          <SplitColors bend={bend} scale={scale} dispersion={dispersion} />
        )}
      </filter>
    </svg>
  );
}

/** Distorts each colour by a different amount, but shows the difference only near the edge. */
function SplitColors({
  bend,
  scale,
  dispersion,
}: {
  bend: Bend;
  scale: number;
  dispersion: number;
}) {
  return (
    <>
      {dispersionChannels.map(({ name, gain, matrix }) => [
        <feDisplacementMap
          key={name}
          {...bend}
          scale={scale * (1 + gain * dispersion)}
          result={`${name}Body`}
        />,
        <feColorMatrix key={`${name} only`} values={matrix} result={name} />,
      ])}
      <feComposite {...add} in="red" in2="green" result="redGreen" />
      <feComposite {...add} in="redGreen" in2="blue" result="split" />
      <feColorMatrix in="lens" values={blueAsOpacity} result="rim" />
      <feComposite in="split" in2="rim" operator="in" result="rimSplit" />
      <feComposite in="greenBody" in2="rim" operator="out" result="bodyClear" />
      <feComposite {...add} in="rimSplit" in2="bodyClear" />
    </>
  );
}
