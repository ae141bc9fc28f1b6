/** Blanks, and marks that leave no trace on the screen. */
const unseen = /[\p{C}\p{Z}\p{Mn}\u115f\u1160\u2800\u3164\uffa0]/gu;

/** A name as somebody typed it; empty when nobody could see it. */
export const normalizeName = (typed: string): string =>
  typed.replaceAll(unseen, '') ? typed.trim() : '';
