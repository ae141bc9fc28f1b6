export const morphEngineConstants = {
  /** When sub-paths are paired: the weight of their difference in length, compared with their distance. */
  lengthWeight: 0.35,
  /** When a pair is aligned: the weight of a rotation by 180 degrees, compared with the remaining difference. */
  rotationWeight: 0.05,
  /** If the remaining difference between two whole icons is below this, all their sub-paths rotate together. */
  jointResidualLimit: 0.005,
  /** Up to this number of sub-paths, every possible pairing is tried. */
  exhaustivePairingLimit: 8,
  /**
   * If the icons have different numbers of sub-paths, several share one partner. Up to this number of combinations,
   * every possibility is tried.
   */
  exhaustiveSharingLimit: 100_000,
  /** The length of the control handles with which a cubic curve draws a quarter of a circle of radius 1. */
  quarterArcHandle: (4 / 3) * Math.tan(Math.PI / 8),
  /** The smallest change of direction that counts as a corner, in radians. */
  cornerAngle: Math.PI / 8,
  samplesPerSubpath: 64,
} as const;

/** Coordinates, radii and lengths below this value count as zero. */
export const zeroTolerance = 1e-12;
