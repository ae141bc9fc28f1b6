/**
 * Returns the index of the next or previous option, and wraps around at both ends. -1 means that no option is selected.
 */
export function steppedIndex(index: number, count: number, key: 'ArrowDown' | 'ArrowUp'): number {
  if (count === 0) return -1;
  if (key === 'ArrowDown') return (index + 1) % count;
  return index <= 0 ? count - 1 : index - 1;
}
