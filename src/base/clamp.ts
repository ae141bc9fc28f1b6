/** The nearest number that is neither below the least nor above the most. */
export const clamp = (value: number, least: number, most: number): number =>
  Math.min(Math.max(value, least), most);
