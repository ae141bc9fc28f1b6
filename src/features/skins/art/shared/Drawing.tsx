import type { SVGAttributes } from 'react';

export interface DrawingProps extends Omit<SVGAttributes<SVGSVGElement>, 'viewBox'> {
  /** The size in pixels. If undefined, the size comes from the styles. */
  size?: number;
  /** The width and the height of the coordinate system. */
  box?: `${number} ${number}`;
}

/** Renders an SVG drawing that is hidden from screen readers. */
export const Drawing = ({ size, box = '24 24', ...attributes }: DrawingProps) => (
  <svg
    width={size}
    height={size}
    viewBox={`0 0 ${box}`}
    fill="none"
    aria-hidden
    focusable="false"
    {...attributes}
  />
);
