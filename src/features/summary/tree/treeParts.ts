/** What an element is in a tree that is marked with `data-vl-tree`. */
export type TreePart = 'root' | 'branches' | 'section' | 'heading' | 'content' | 'row' | 'anchor';

const marked = (part: TreePart): string => `[data-vl-tree="${part}"]`;

export const findPart = (within: Element | undefined, part: TreePart): HTMLElement | undefined =>
  within?.querySelector<HTMLElement>(marked(part)) ?? undefined;

export const findParts = (within: Element, part: TreePart): HTMLElement[] => [
  ...within.querySelectorAll<HTMLElement>(marked(part)),
];

/** The branches themselves; trees inside them have their own. */
export const sectionsOf = (branches: Element): HTMLElement[] =>
  [...branches.children].filter(
    (child): child is HTMLElement =>
      child instanceof HTMLElement && child.matches(marked('section')),
  );
