const blocks =
  'p, li, h1, h2, h3, h4, h5, h6, td, th, pre, [data-edit-text], .vl-final-summary-outline__item';

/** Removes all white space, because the viewer and the editor use different white space for the same text. */
export const compact = (text: string): string => text.replaceAll(/\s/g, '');

/** Returns the nearest block around an element, or undefined if that block isn't inside the region. */
export function blockAround(element: Element | null, region: Element): Element | undefined {
  const block = element?.closest(blocks);
  return block && region.contains(block) ? block : undefined;
}

/** Returns all blocks inside a region in their order, and the region itself if it is a block. */
export const blocksOf = (region: Element): Element[] => [
  ...(region.matches(blocks) ? [region] : []),
  ...region.querySelectorAll(blocks),
];

/** Returns the text nodes of a block, without those of inner blocks. */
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
