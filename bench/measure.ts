/** One line of the result: what was measured, and what it should be. */
export interface Measurement {
  what: string;
  value: string;
  goal: string;
}

export const percent = (share: number) => `${(share * 100).toFixed(0)}%`;

export function median(values: number[]): number {
  const sorted = values.toSorted((one, other) => one - other);
  return sorted[Math.floor(sorted.length / 2)]!;
}
