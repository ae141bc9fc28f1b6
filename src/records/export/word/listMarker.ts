import type { Tokens } from 'marked';

const bullets = ['•', '◦', '▪'];

/** What stands before a list item, and how far its text hangs behind. */
export function listMarker(list: Tokens.List, index: number, level: number) {
  const item = list.items[index]!;
  if (item.task) return { marker: item.checked ? '☑' : '☐', hanging: 240 };
  if (!list.ordered)
    return { marker: bullets[Math.min(level, 2)]!, hanging: level > 0 ? 144 : 240 };
  const marker = `${(list.start === '' ? 1 : list.start) + index}.`;
  return { marker, hanging: 240 + 120 * Math.max(0, marker.length - 2) };
}
