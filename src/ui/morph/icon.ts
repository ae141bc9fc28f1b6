export type IconAttributes = Readonly<Record<string, string | number | undefined>>;

/** The shapes of an icon, drawn in a box of 24 by 24: path, line, circle, ellipse, rect, polyline and polygon. */
export type IconNodes = readonly (readonly [tag: string, attributes: IconAttributes])[];

/** An icon that can morph: its path data, or its shapes. */
export type IconSource = string | IconNodes;
