export type IconAttributes = Readonly<Record<string, string | number | undefined>>;

/**
 * The shapes of an icon in a `viewBox` of 24 by 24. Supported tags are path, line, circle, ellipse, rect, polyline and
 * polygon.
 */
export type IconNodes = readonly (readonly [tag: string, attributes: IconAttributes])[];

/** An icon that can be morphed, as path data or as shapes. */
export type IconSource = string | IconNodes;
