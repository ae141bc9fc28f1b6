import { commonLines } from '#base/commonLines.ts';

export interface DiffLine {
  kind: 'added' | 'removed' | 'context';
  text: string;
  /** Number of the line in the old text, counted from 1. */
  before?: number;
  /** Number of the line in the new text, counted from 1. */
  after?: number;
}

/** Splits a text into lines. A line break at the end doesn't begin another line. */
export function splitDiffLines(text: string): string[] {
  const lines = text.replace(/\r\n?/g, '\n').split('\n');
  if (lines.at(-1) === '') lines.pop();
  return lines;
}

/**
 * Returns the lines of both texts, marked as added, removed or unchanged. Within a change, removed lines come before
 * added ones.
 */
export function diffLines(beforeText: string, afterText: string): DiffLine[] {
  const before = splitDiffLines(beforeText);
  const after = splitDiffLines(afterText);
  const lines: DiffLine[] = [];
  let oldIndex = 0;
  let newIndex = 0;
  const addChangesUpTo = (oldEnd: number, newEnd: number) => {
    for (; oldIndex < oldEnd; oldIndex += 1)
      lines.push({ kind: 'removed', text: before[oldIndex]!, before: oldIndex + 1 });
    for (; newIndex < newEnd; newIndex += 1)
      lines.push({ kind: 'added', text: after[newIndex]!, after: newIndex + 1 });
  };
  for (const [oldCommon, newCommon] of commonLines(before, after)) {
    addChangesUpTo(oldCommon, newCommon);
    oldIndex += 1;
    newIndex += 1;
    lines.push({ kind: 'context', text: before[oldCommon]!, before: oldIndex, after: newIndex });
  }
  addChangesUpTo(before.length, after.length);
  return lines;
}

export const countDiffStats = (lines: DiffLine[]) => ({
  added: lines.filter(({ kind }) => kind === 'added').length,
  removed: lines.filter(({ kind }) => kind === 'removed').length,
});
