interface RailMarkProps {
  x: number;
  y: number;
  /** In pixels. */
  width: number;
  height?: number;
  color: string;
}

/** A round mark, or an upright oval, on a rail that is stretched to any length. */
export const RailMark = ({ x, y, width, height = width, color }: RailMarkProps) => (
  <path
    d={`M${x} ${y - (height - width) / 2}v${height - width}`}
    stroke={color}
    strokeWidth={width}
    strokeLinecap="round"
    vectorEffect="non-scaling-stroke"
  />
);
