import type { SVGAttributes } from 'react';

export interface DrawingProps extends Omit<SVGAttributes<SVGSVGElement>, 'viewBox'> {
  /** In pixels. Without it the drawing is as large as its styles say. */
  size?: number;
  /** Width and height of the units in which it is drawn. */
  box?: `${number} ${number}`;
}

/** Frames a drawing that says nothing to whoever can't see it. */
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
