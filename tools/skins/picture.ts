export interface Picture {
  /** Under `public/skins`; its ending says how it is stored. */
  path: string;
  /** Width and height in pixels. */
  size: readonly [width: number, height: number];
  /** The drawing, as a whole SVG document. */
  svg: string;
}
