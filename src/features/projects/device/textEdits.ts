import type { LocalFailure, LocalTextEdit } from './localTools.ts';
import { localFailure } from './shellFailure.ts';

const conflict = (message: string) => localFailure('conflict', message);

/**
 * Applies edits in order. Fails if an old text isn't found, or if it occurs several times and only one replacement is
 * allowed.
 */
export function applyTextEdits(
  text: string,
  edits: readonly LocalTextEdit[],
): { ok: true; text: string; replacements: number } | LocalFailure {
  let replacements = 0;
  for (const [index, { oldText, newText, replaceAll }] of edits.entries()) {
    const parts = text.split(oldText);
    const count = parts.length - 1;
    const which = `第 ${index + 1} 处要替换的原文`;
    if (count === 0) return conflict(`${which}在文件中不存在`);
    if (count > 1 && !replaceAll) return conflict(`${which}出现了 ${count} 次，不唯一`);
    text = parts.join(newText);
    replacements += count;
  }
  return { ok: true, text, replacements };
}
