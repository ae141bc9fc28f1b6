const tones = ['orange', 'green', 'pink', 'blue'];

/** Returns the class that sets the colour of a section or group, depending on its position. */
export const sectionTone = (index: number): string =>
  `vl-final-summary-tone--${tones[index % tones.length] ?? tones[0]}`;
