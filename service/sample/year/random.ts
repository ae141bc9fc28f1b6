/** Returns random numbers. The same seed gives the same numbers. */
export class Random {
  constructor(public seed: number) {}

  /** Returns a number from 0 to 1. */
  next(): number {
    this.seed = (this.seed * 16_807) % 2_147_483_647;
    return this.seed / 2_147_483_647;
  }

  /** Returns a whole number from 0 to below `end`. */
  below(end: number): number {
    return Math.floor(this.next() * end);
  }

  /** Returns a whole number from 0 to below `end`. Small numbers are much more frequent. */
  lowBelow(end: number): number {
    return Math.floor(this.next() ** 3 * end);
  }

  pick<Item>(items: readonly Item[]): Item {
    return items[this.below(items.length)]!;
  }
}
