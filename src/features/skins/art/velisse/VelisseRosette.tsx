/*
 * Turns copies of one ellipse around the centre of a 32-unit box. Size, box and stroke follow the
 * spread of the caller's attributes, so they win.
 */
import { Drawing, type DrawingProps } from '../shared/Drawing.tsx';

interface VelisseRosetteProps extends DrawingProps {
  /**
   * Divides the full turn: 8 petals stand 45 degrees apart, 6 stand 60.
   */
  petals?: number;
}

/** Draws a flower with outlined petals. */
export const VelisseRosette = ({ size = 32, petals = 8, ...place }: VelisseRosetteProps) => (
  <Drawing {...place} size={size} box="32 32" stroke="currentColor" strokeWidth={1.3}>
    {Array.from({ length: petals }, (_, index) => (
      <ellipse
        key={index}
        cx="16"
        cy="8.6"
        rx="3.1"
        ry="6.2"
        transform={`rotate(${(360 / petals) * index} 16 16)`}
      />
    ))}
    <circle cx="16" cy="16" r="2.6" fill="currentColor" stroke="none" />
  </Drawing>
);
