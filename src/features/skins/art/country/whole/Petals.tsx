import { paint } from '../../shared/paint.ts';

interface PetalsProps {
  x: number;
  y: number;
  /** Half the width and half the height of a petal. */
  size: readonly [number, number];
  /** The distance from the centre of the flower to the centre of a petal. */
  reach: number;
  opacity?: number;
}

export const Petals = ({ x, y, size: [rx, ry], reach, opacity }: PetalsProps) => (
  <g fill={paint('--vl-accent')} opacity={opacity}>
    {[0, 72, 144, 216, 288].map((turn) => (
      <ellipse
        key={turn}
        cx={x}
        cy={y - reach}
        rx={rx}
        ry={ry}
        transform={`rotate(${turn} ${x} ${y})`}
      />
    ))}
  </g>
);
