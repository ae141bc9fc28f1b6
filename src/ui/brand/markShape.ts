/** The mark in a box of 64 by 64: an open ring, and a bar that rises across it. Together they read as the last letter of the name. */
export const markShape = {
  ring: 'M50.3 23.9A20 20 0 1 0 46.4 45.9',
  bar: 'M14.6 39.2L50.3 23.9',
};
