/**
 * Turns SVG path data into sub-paths of absolute line, curve and arc segments. The parser moves
 * one position through the text, and each turn of its loop reads one command with its numbers and
 * updates the open sub-path. Relative coordinates, shorthand lines and mirrored curves are
 * resolved on the way, so that the result only contains L, C, Q and A. Malformed input throws an
 * error that contains the position.
 */
type PathSegment =
  | readonly ['L', x: number, y: number]
  | readonly ['C', x1: number, y1: number, x2: number, y2: number, x: number, y: number]
  | readonly ['Q', x1: number, y1: number, x: number, y: number]
  | readonly [
      'A',
      radiusX: number,
      radiusY: number,
      rotationDegrees: number,
      largeArc: 0 | 1,
      sweep: 0 | 1,
      x: number,
      y: number,
    ];

/** A connected part of path data, in absolute coordinates. */
export interface ParsedSubpath {
  x0: number;
  y0: number;
  segs: PathSegment[];
  closed: boolean;
}

/**
 * The sticky flag makes each pattern match exactly at `lastIndex`. They can all match an empty
 * string, so a missing part doesn't move the position.
 */
const separators = /[ \t\n\r\f,]*/y;
const command = /[MmLlHhVvCcSsQqTtAaZz]?/y;
const digits = /[+-]?\d*\.?\d*/y;
const exponent = /(?:[eE][+-]?\d+)?/y;
const flag = /[01]?/y;

/** Parses SVG path data into sub-paths. Sub-paths without any line are left out. */
export function parseSvgPath(data: string): ParsedSubpath[] {
  let position = 0;
  const fail = (reason: string): never => {
    throw new Error(`morphicons: ${reason} at d[${position}]`);
  };
  const take = (pattern: RegExp) => {
    pattern.lastIndex = position;
    const found = pattern.exec(data)?.[0] ?? '';
    position += found.length;
    return found;
  };
  const number = () => {
    take(separators);
    // The pattern stops before a second decimal point or sign, so .5.5 gives 0.5 twice. It also
    // accepts a lone sign or nothing, hence the check for a digit.
    const text = take(digits);
    if (!/\d/.test(text)) fail('expected number');
    return Number(text + take(exponent));
  };
  const arcFlag = () => {
    take(separators);
    return Number(take(flag) || fail('expected arc flag (0|1)')) as 0 | 1;
  };

  const subpaths: ParsedSubpath[] = [];
  let current: ParsedSubpath | undefined;
  let moved = false;
  let [x, y, startX, startY, controlX, controlY] = [0, 0, 0, 0, 0, 0];
  let previousCurve: 'C' | 'Q' | undefined;

  const open = () => {
    current = { x0: x, y0: y, segs: [], closed: false };
    subpaths.push(current);
    return current;
  };
  const draw = (segment: PathSegment) => {
    if (!moved) fail('path must start with M/m');
    // After Z no sub-path is open, so a line that follows without a move opens one at the current
    // point.
    (current ?? open()).segs.push(segment);
    [x, y] = segment.slice(-2) as [number, number];
  };
  const drawCurve = (segment: PathSegment & readonly ['C' | 'Q', ...number[]]) => {
    [controlX, controlY] = segment.slice(-4, -2) as [number, number];
    draw(segment);
    previousCurve = segment[0];
  };

  let letter = '';
  for (take(separators); position < data.length; take(separators)) {
    letter = take(command) || repeated(letter, fail);
    const relative = letter >= 'a';
    const nextX = () => number() + (relative ? x : 0);
    const nextY = () => number() + (relative ? y : 0);
    const curveBefore = previousCurve;
    // Cleared for every command and set again only by `drawCurve`, so that S and T mirror a
    // control point only directly after a curve of their own kind.
    previousCurve = undefined;
    switch (letter.toUpperCase()) {
      case 'M':
        moved = true;
        [x, y] = [nextX(), nextY()];
        [startX, startY] = [x, y];
        open();
        break;
      case 'L':
        draw(['L', nextX(), nextY()]);
        break;
      case 'H':
        draw(['L', nextX(), y]);
        break;
      case 'V':
        draw(['L', x, nextY()]);
        break;
      case 'C':
        drawCurve(['C', nextX(), nextY(), nextX(), nextY(), nextX(), nextY()]);
        break;
      case 'S': {
        // From the point 2,2 with the last control point 1,2, the mirrored one is 3,2.
        const mirrored = curveBefore === 'C' ? [2 * x - controlX, 2 * y - controlY] : [x, y];
        drawCurve(['C', mirrored[0]!, mirrored[1]!, nextX(), nextY(), nextX(), nextY()]);
        break;
      }
      case 'Q':
        drawCurve(['Q', nextX(), nextY(), nextX(), nextY()]);
        break;
      case 'T': {
        const mirrored = curveBefore === 'Q' ? [2 * x - controlX, 2 * y - controlY] : [x, y];
        drawCurve(['Q', mirrored[0]!, mirrored[1]!, nextX(), nextY()]);
        break;
      }
      case 'A':
        draw(['A', number(), number(), number(), arcFlag(), arcFlag(), nextX(), nextY()]);
        break;
      case 'Z':
        if (current) current.closed = true;
        current = undefined;
        [x, y] = [startX, startY];
    }
  }
  return subpaths.filter(({ segs }) => segs.length > 0);
}

/** Returns the command for numbers without a letter of their own, which repeat the previous command. */
function repeated(letter: string, fail: (reason: string) => never): string {
  if (!letter) return fail('path must start with M/m');
  if (letter === 'Z' || letter === 'z') return fail('stray data after Z');
  // Extra numbers after a move draw lines. The case of the letter is kept, so m1 1 2 0 continues
  // with a relative line to 3,1.
  return { M: 'L', m: 'l' }[letter] ?? letter;
}
