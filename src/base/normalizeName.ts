/** Matches spaces and invisible characters. */
const unseen = /[\p{C}\p{Z}\p{Mn}\u115f\u1160\u2800\u3164\uffa0]/gu;

/** Returns a typed name without spaces at its ends. Returns an empty string if the name has no visible character. */
export const normalizeName = (typed: string): string =>
  typed.replaceAll(unseen, '') ? typed.trim() : '';
