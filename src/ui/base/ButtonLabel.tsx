import { Children, type ReactNode } from 'react';

const isText = (part: ReactNode): part is string | number =>
  typeof part === 'string' || typeof part === 'number';

/** What stands in a button. Text is cut short where the button may not be as wide as it; pieces of one text stay together. */
export function ButtonLabel({ children }: { children: ReactNode }) {
  const parts: ReactNode[] = [];
  for (const part of Children.toArray(children)) {
    const last = parts.at(-1);
    if (isText(part) && isText(last)) parts[parts.length - 1] = `${last}${part}`;
    else parts.push(part);
  }
  return parts.map((part, index) =>
    isText(part) ? (
      <span key={index} className="overflow-hidden text-ellipsis">
        {part}
      </span>
    ) : (
      part
    ),
  );
}
