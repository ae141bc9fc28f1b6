/*
 * Builds an outline from lines, quadratic curves and SVG arcs by converting them all to cubic
 * curves. The builder remembers the current point, from which each segment begins, so segments
 * must be added in drawing order. They all end in `cubicTo`, which alone appends points and moves
 * the current point. Arcs are first located on their ellipse and then cut into pieces of at most a
 * quarter turn.
 */
import { zeroTolerance } from './constants.ts';

/**
 * An outline of cubic curves. `pts` holds the start point, then two control points and the end point of each curve,
 * each as x and y.
 */
export interface CubicSubpath {
  /**
   * The length is 2 + 6 * curves, so a single curve takes 8 numbers.
   */
  pts: Float64Array;
  closed: boolean;
}

/** Converts any path segments to an outline of cubic curves. */
export function cubicPathBuilder(startX: number, startY: number) {
  const points = [startX, startY];
  let x = startX;
  let y = startY;
  const isHere = (toX: number, toY: number) =>
    Math.abs(toX - x) < zeroTolerance && Math.abs(toY - y) < zeroTolerance;

  const builder = {
    cubicTo(x1: number, y1: number, x2: number, y2: number, toX: number, toY: number) {
      points.push(x1, y1, x2, y2, toX, toY);
      x = toX;
      y = toY;
    },
    lineTo(toX: number, toY: number) {
      if (isHere(toX, toY)) return;
      // Control points at the thirds keep the curve straight and its speed even: from 0 to 9, they
      // are 3 and 6.
      const thirdX = (toX - x) / 3;
      const thirdY = (toY - y) / 3;
      builder.cubicTo(x + thirdX, y + thirdY, toX - thirdX, toY - thirdY, toX, toY);
    },
    quadTo(controlX: number, controlY: number, toX: number, toY: number) {
      // This conversion is exact. With the coordinates 0, 3 and 6 for start, control point and
      // end, the new control points are at 2 and 4.
      builder.cubicTo(
        x + (2 / 3) * (controlX - x),
        y + (2 / 3) * (controlY - y),
        toX + (2 / 3) * (controlX - toX),
        toY + (2 / 3) * (controlY - toY),
        toX,
        toY,
      );
    },
    arcTo(
      radiusX: number,
      radiusY: number,
      rotationDegrees: number,
      largeArc: 0 | 1,
      sweep: 0 | 1,
      toX: number,
      toY: number,
    ) {
      // As in SVG, an arc that ends where it begins draws nothing. This also prevents a division
      // by zero in `ellipseThrough`.
      if (isHere(toX, toY)) return;
      const arc = ellipseThrough(
        { x, y },
        { x: toX, y: toY },
        { x: Math.abs(radiusX), y: Math.abs(radiusY) },
        (rotationDegrees * Math.PI) / 180,
        largeArc,
        sweep,
      );
      if (!arc) return builder.lineTo(toX, toY);

      // The small subtraction keeps a rounding error from adding a piece: a half turn gives 2
      // pieces, not 3.
      const pieces = Math.max(1, Math.ceil(Math.abs(arc.sweep) / (Math.PI / 2) - 1e-9));
      const step = arc.sweep / pieces;
      // Negative if the arc turns backwards, which also reverses the directions below.
      const handle = (4 / 3) * Math.tan(step / 4);
      for (let piece = 1; piece <= pieces; piece++) {
        const angle = arc.start + step * piece;
        const leaving = arc.directionAt(angle - step);
        const arriving = arc.directionAt(angle);
        // The last piece ends at the exact point given, so rounding errors don't carry over to the
        // next segment.
        const end = piece === pieces ? { x: toX, y: toY } : arc.pointAt(angle);
        builder.cubicTo(
          x + handle * leaving.x,
          y + handle * leaving.y,
          end.x - handle * arriving.x,
          end.y - handle * arriving.y,
          end.x,
          end.y,
        );
      }
    },
    /** Returns the outline, or undefined if all segments have a length of 0. */
    finish(closed: boolean): CubicSubpath | undefined {
      // Adds nothing if the outline is already back at its start.
      if (closed) builder.lineTo(startX, startY);
      return points.length < 8 ? undefined : { pts: Float64Array.from(points), closed };
    },
  };
  return builder;
}

interface Vector {
  x: number;
  y: number;
}

/** Returns the part of an ellipse that an SVG arc describes, or undefined if a radius is 0. */
function ellipseThrough(
  from: Vector,
  to: Vector,
  givenRadius: Vector,
  rotation: number,
  largeArc: 0 | 1,
  sweep: 0 | 1,
) {
  if (givenRadius.x < zeroTolerance || givenRadius.y < zeroTolerance) return undefined;
  const cos = Math.cos(rotation);
  const sin = Math.sin(rotation);
  const halfX = (from.x - to.x) / 2;
  const halfY = (from.y - to.y) / 2;
  // Half the line between the two points, in the coordinates of the rotated ellipse.
  const chord = { x: cos * halfX + sin * halfY, y: cos * halfY - sin * halfX };

  const tooSmall = (chord.x / givenRadius.x) ** 2 + (chord.y / givenRadius.y) ** 2;
  // Radii too small to reach both points grow just enough. If the points are 20 apart and both
  // radii are 5, `tooSmall` is 4 and the radii double to 10.
  const growth = Math.sqrt(Math.max(1, tooSmall));
  const radius = { x: givenRadius.x * growth, y: givenRadius.y * growth };

  const across = (radius.x * chord.y) ** 2 + (radius.y * chord.x) ** 2;
  // Rounding can make the difference slightly negative when the radii have just grown, and the
  // root would then be NaN.
  const distance = Math.sqrt(Math.max(0, ((radius.x * radius.y) ** 2 - across) / across));
  // Two ellipses of this size pass through both points, and the two flags decide between their
  // centres.
  const side = largeArc === sweep ? -distance : distance;
  const centre = {
    x: (side * radius.x * chord.y) / radius.y,
    y: (-side * radius.y * chord.x) / radius.x,
  };

  // Dividing by the radii turns the ellipse into a unit circle, so these angles are parameters for
  // `pointAt`, not angles seen in the drawing.
  const start = Math.atan2((chord.y - centre.y) / radius.y, (chord.x - centre.x) / radius.x);
  const end = Math.atan2((-chord.y - centre.y) / radius.y, (-chord.x - centre.x) / radius.x);
  let turn = end - start;
  // Makes the turn follow the `sweep` flag. From 170 to -170 degrees, the difference is -340,
  // which becomes 20 if `sweep` is 1.
  if (!sweep && turn > 0) turn -= 2 * Math.PI;
  if (sweep && turn < 0) turn += 2 * Math.PI;

  const middleX = (from.x + to.x) / 2 + cos * centre.x - sin * centre.y;
  const middleY = (from.y + to.y) / 2 + sin * centre.x + cos * centre.y;
  const rotated = (x: number, y: number) => ({ x: x * cos - y * sin, y: x * sin + y * cos });
  return {
    start,
    sweep: turn,
    pointAt(angle: number): Vector {
      const point = rotated(radius.x * Math.cos(angle), radius.y * Math.sin(angle));
      return { x: middleX + point.x, y: middleY + point.y };
    },
    // The derivative of `pointAt`. Its length matters, because the handles of the curves are
    // multiples of it.
    directionAt: (angle: number) =>
      rotated(-radius.x * Math.sin(angle), radius.y * Math.cos(angle)),
  };
}
