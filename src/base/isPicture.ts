import { baseMimeType } from './baseMimeType.ts';

/** Whether browsers show such a file by itself, and it can run nothing. */
export const isPicture = (mimeType: string): boolean =>
  /^image\/(avif|gif|jpeg|png|webp)$/.test(baseMimeType(mimeType));
