const tones = ['orange', 'green', 'pink', 'blue'];

/** Returns the class that sets the colour of a section or group, depending on its position. */
export const sectionTone = (place: number): string =>
  `vl-final-summary-tone--${tones[place % tones.length] ?? tones[0]}`;
