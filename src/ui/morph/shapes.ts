import { clamp } from '#base/clamp.ts';
import { morphEngineConstants, zeroTolerance } from './constants.ts';
import { cubicPathBuilder, type CubicSubpath } from './cubicPath.ts';
import type { IconAttributes, IconSource } from './icon.ts';
import { parseSvgPath, type ParsedSubpath } from './pathData.ts';

/** Returns the outlines of an icon in drawing order. Shapes with a size of 0 are left out. */
export function iconToSubpaths(icon: IconSource): CubicSubpath[] {
  const subpaths =
    typeof icon === 'string'
      ? pathToCubics(icon)
      : icon.flatMap(([tag, attributes]) => shapeToCubics(tag, attributes));
  return subpaths.filter((subpath) => subpath !== undefined);
}

const pathToCubics = (data: string) => parseSvgPath(data).map(subpathToCubic);

function shapeToCubics(tag: string, attributes: IconAttributes) {
  const number = (name: string) => numberAttr(attributes, name);
  switch (tag) {
    case 'path':
      return pathToCubics(String(attributes.d ?? ''));
    case 'line':
      return polylineToPath([number('x1'), number('y1'), number('x2'), number('y2')], false);
    case 'circle':
      return ellipseToPath(number('cx'), number('cy'), number('r'), number('r'));
    case 'ellipse':
      return ellipseToPath(number('cx'), number('cy'), number('rx'), number('ry'));
    case 'rect':
      return rectToPath(attributes);
    case 'polyline':
    case 'polygon':
      return polylineToPath(parsePoints(attributes.points), tag === 'polygon');
    default:
      throw new Error(`morphicons: unsupported tag <${tag}>`);
  }
}

/** Returns an attribute as a number, or the fallback if the attribute isn't a finite number. */
export function numberAttr(attributes: IconAttributes, name: string, fallback = 0): number {
  const value = Number(attributes[name] ?? fallback);
  return Number.isFinite(value) ? value : fallback;
}

/** Parses the numbers of a `points` attribute. */
export function parsePoints(points: string | number | undefined = ''): number[] {
  const text = String(points).trim();
  if (!text) return [];
  const numbers = text.split(/[\s,]+/).map((piece) => Number(piece || Number.NaN));
  if (!numbers.every(Number.isFinite)) throw new Error(`morphicons: invalid points: "${text}"`);
  return numbers;
}

/** Returns straight lines through the points, or undefined for fewer than two points. */
export function polylineToPath(
  numbers: readonly number[],
  closed: boolean,
): CubicSubpath | undefined {
  if (numbers.length < 4) return undefined;
  const builder = cubicPathBuilder(numbers[0]!, numbers[1]!);
  for (let i = 2; i + 1 < numbers.length; i += 2) builder.lineTo(numbers[i]!, numbers[i + 1]!);
  return builder.finish(closed);
}

/** Returns an ellipse of four curves, clockwise from its rightmost point. Returns undefined if a radius is 0. */
export function ellipseToPath(
  cx: number,
  cy: number,
  rx: number,
  ry: number,
): CubicSubpath | undefined {
  if (rx < zeroTolerance || ry < zeroTolerance) return undefined;
  const handleX = morphEngineConstants.quarterArcHandle * rx;
  const handleY = morphEngineConstants.quarterArcHandle * ry;
  const builder = cubicPathBuilder(cx + rx, cy);
  builder.cubicTo(cx + rx, cy + handleY, cx + handleX, cy + ry, cx, cy + ry);
  builder.cubicTo(cx - handleX, cy + ry, cx - rx, cy + handleY, cx - rx, cy);
  builder.cubicTo(cx - rx, cy - handleY, cx - handleX, cy - ry, cx, cy - ry);
  builder.cubicTo(cx + handleX, cy - ry, cx + rx, cy - handleY, cx + rx, cy);
  return builder.finish(true);
}

/**
 * Returns a rectangle, clockwise from its top left corner. The corners are rounded if the attributes contain a radius.
 */
export function rectToPath(attributes: IconAttributes): CubicSubpath | undefined {
  const left = numberAttr(attributes, 'x');
  const top = numberAttr(attributes, 'y');
  const width = numberAttr(attributes, 'width');
  const height = numberAttr(attributes, 'height');
  if (width < zeroTolerance || height < zeroTolerance) return undefined;
  const right = left + width;
  const bottom = top + height;

  const givenX = numberAttr(attributes, 'rx', numberAttr(attributes, 'ry'));
  const givenY = numberAttr(attributes, 'ry', givenX);
  const rx = clamp(givenX, 0, width / 2);
  const ry = clamp(givenY, 0, height / 2);
  if (rx < zeroTolerance || ry < zeroTolerance)
    return polylineToPath([left, top, right, top, right, bottom, left, bottom], true);

  // The distance from each control point to the corner.
  const gapX = rx - morphEngineConstants.quarterArcHandle * rx;
  const gapY = ry - morphEngineConstants.quarterArcHandle * ry;
  const builder = cubicPathBuilder(left + rx, top);
  builder.lineTo(right - rx, top);
  builder.cubicTo(right - gapX, top, right, top + gapY, right, top + ry);
  builder.lineTo(right, bottom - ry);
  builder.cubicTo(right, bottom - gapY, right - gapX, bottom, right - rx, bottom);
  builder.lineTo(left + rx, bottom);
  builder.cubicTo(left + gapX, bottom, left, bottom - gapY, left, bottom - ry);
  builder.lineTo(left, top + ry);
  builder.cubicTo(left, top + gapY, left + gapX, top, left + rx, top);
  return builder.finish(true);
}

/** Converts a parsed sub-path to cubic curves. Returns undefined if all segments have a length of 0. */
export function subpathToCubic(parsed: ParsedSubpath): CubicSubpath | undefined {
  const builder = cubicPathBuilder(parsed.x0, parsed.y0);
  for (const segment of parsed.segs) {
    switch (segment[0]) {
      case 'L':
        builder.lineTo(segment[1], segment[2]);
        break;
      case 'C': {
        const [, x1, y1, x2, y2, x, y] = segment;
        builder.cubicTo(x1, y1, x2, y2, x, y);
        break;
      }
      case 'Q': {
        const [, x1, y1, x, y] = segment;
        builder.quadTo(x1, y1, x, y);
        break;
      }
      case 'A': {
        const [, radiusX, radiusY, rotation, largeArc, sweep, x, y] = segment;
        builder.arcTo(radiusX, radiusY, rotation, largeArc, sweep, x, y);
      }
    }
  }
  return builder.finish(parsed.closed);
}
