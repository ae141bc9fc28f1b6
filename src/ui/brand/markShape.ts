/**
 * The paths of the logo in a `viewBox` of 64 by 64: an open ring and a rising bar. Together they look like an "e", the
 * last letter of the name.
 */
export const markShape = {
  ring: 'M50.3 23.9A20 20 0 1 0 46.4 45.9',
  bar: 'M14.6 39.2L50.3 23.9',
};
