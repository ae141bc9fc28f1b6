export const morphEngineConstants = {
  /** How much a difference in length counts beside a distance when sub-paths are paired. */
  lengthWeight: 0.35,
  /** How much half a turn counts beside the misfit when a pair is aligned. */
  rotationWeight: 0.05,
  /** Icons turn as one body where the misfit of the whole stays below this. */
  jointResidualLimit: 0.005,
  /** Up to this many sub-paths every pairing is tried. */
  exhaustivePairingLimit: 8,
  /** Up to this many choices every way to share sub-paths is tried. */
  exhaustiveSharingLimit: 100_000,
  /** The handle length of a quarter arc with radius 1. */
  quarterArcHandle: (4 / 3) * Math.tan(Math.PI / 8),
  /** A sharper turn than this is a corner. */
  cornerAngle: Math.PI / 8,
  samplesPerSubpath: 64,
} as const;

/** Coordinates, radii and lengths below this are zero. */
export const zeroTolerance = 1e-12;
