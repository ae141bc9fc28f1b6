/** The next option of a list in the direction of an arrow key, around its ends. -1 stands for none. */
export function steppedIndex(index: number, count: number, key: 'ArrowDown' | 'ArrowUp'): number {
  if (count === 0) return -1;
  if (key === 'ArrowDown') return (index + 1) % count;
  return index <= 0 ? count - 1 : index - 1;
}
