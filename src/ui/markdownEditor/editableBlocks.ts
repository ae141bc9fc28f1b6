const blocks =
  'p, li, h1, h2, h3, h4, h5, h6, td, th, pre, [data-edit-text], .vl-final-summary-outline__item';

/** A text without its white space, which reading and editing lay out differently. */
export const compact = (text: string): string => text.replaceAll(/\s/g, '');

/** The nearest piece of text around an element that is edited as one, unless it reaches beyond the region. */
export function blockAround(element: Element | null, region: Element): Element | undefined {
  const block = element?.closest(blocks);
  return block && region.contains(block) ? block : undefined;
}

/** The region, if it is one itself, and all within it in their order. */
export const blocksOf = (region: Element): Element[] => [
  ...(region.matches(blocks) ? [region] : []),
  ...region.querySelectorAll(blocks),
];

/** The texts of a block that belong to no other block within it. */
export function ownTexts(block: Element): Text[] {
  const walker = document.createTreeWalker(block, NodeFilter.SHOW_TEXT);
  const texts: Text[] = [];
  while (walker.nextNode()) {
    const text = walker.currentNode as Text;
    if (text.parentElement!.closest(blocks) === block) texts.push(text);
  }
  return texts;
}

export const ownText = (block: Element): string =>
  compact(
    ownTexts(block)
      .map(({ data }) => data)
      .join(''),
  );
