/**
 * Longest title the rename field accepts, in UTF-16 code units.
 */
export const maxThreadTitleLength = 80;
