import { markShape } from './markShape.ts';

/** The product's logo on a square tile, as in an application icon. */
export function BrandTile({ size = 24 }: { size?: number }) {
  return (
    <svg
      className="vl-ui2-mark"
      width={size}
      height={size}
      viewBox="0 0 64 64"
      aria-hidden
      focusable="false"
    >
      <rect className="vl-ui2-mark__tile" width="64" height="64" rx="17" />
      <path className="vl-ui2-mark__back" d={markShape.ring} />
      <path className="vl-ui2-mark__front" d={markShape.bar} />
    </svg>
  );
}
