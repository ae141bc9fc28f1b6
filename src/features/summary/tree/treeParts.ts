/** Values of the `data-vl-tree` attribute. They say which part of a tree an element is. */
type TreePart = 'root' | 'branches' | 'section' | 'heading' | 'content' | 'row' | 'anchor';

const marked = (part: TreePart): string => `[data-vl-tree="${part}"]`;

export const findPart = (within: Element | undefined, part: TreePart): HTMLElement | undefined =>
  within?.querySelector<HTMLElement>(marked(part)) ?? undefined;

export const findParts = (within: Element, part: TreePart): HTMLElement[] => [
  ...within.querySelectorAll<HTMLElement>(marked(part)),
];

/** Returns the branches of a tree. A branch may contain another tree, whose branches are not included. */
export const sectionsOf = (branches: Element): HTMLElement[] =>
  [...branches.children].filter(
    (child): child is HTMLElement =>
      child instanceof HTMLElement && child.matches(marked('section')),
  );
