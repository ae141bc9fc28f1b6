import { baseMimeType } from './baseMimeType.ts';

/** Whether a file is a picture that browsers can show and that can't contain scripts, unlike SVG. */
export const isPicture = (mimeType: string): boolean =>
  /^image\/(avif|gif|jpeg|png|webp)$/.test(baseMimeType(mimeType));
