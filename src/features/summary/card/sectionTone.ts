const tones = ['orange', 'green', 'pink', 'blue'];

/** The class that colours a section or a group by its place. */
export const sectionTone = (place: number): string =>
  `vl-final-summary-tone--${tones[place % tones.length] ?? tones[0]}`;
