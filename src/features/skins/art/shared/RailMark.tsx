interface RailMarkProps {
  x: number;
  y: number;
  /** The width in pixels, which doesn't change when the rail is stretched. */
  width: number;
  height?: number;
  color: string;
}

/** Draws a circle or an upright oval on a rail. Its shape stays the same when the rail is stretched. */
export const RailMark = ({ x, y, width, height = width, color }: RailMarkProps) => (
  <path
    d={`M${x} ${y - (height - width) / 2}v${height - width}`}
    stroke={color}
    strokeWidth={width}
    strokeLinecap="round"
    vectorEffect="non-scaling-stroke"
  />
);
