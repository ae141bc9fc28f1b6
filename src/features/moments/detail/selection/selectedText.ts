/** A selected text, and the position of the share button in the window. */
export interface SelectedText {
  text: string;
  left: number;
  top: number;
}

const shortest = 2;
const longest = 500;

/** Returns the position of the share button: above the selection, or below a selection at the top of the window. */
export const buttonPlace = (
  { left, width, top, bottom }: Pick<DOMRect, 'left' | 'width' | 'top' | 'bottom'>,
  windowWidth: number,
) => ({
  left: Math.max(48, Math.min(left + width / 2, windowWidth - 48)),
  top: top > 52 ? top - 44 : bottom + 8,
});

/** Returns the text selected inside the element. Undefined if the text is too short, too long or in an open editor. */
export function selectedTextIn(element: HTMLElement): SelectedText | undefined {
  const selection = getSelection();
  if (!selection || selection.isCollapsed || selection.rangeCount === 0) return undefined;
  const range = selection.getRangeAt(0);
  const { commonAncestorContainer: common } = range;
  const container = common instanceof Element ? common : common.parentElement;
  if (!container || !element.contains(container) || container.closest('[contenteditable="true"]'))
    return undefined;
  const text = selection.toString().replace(/\s+/g, ' ').trim();
  if (text.length < shortest || text.length > longest) return undefined;
  const bounds = range.getBoundingClientRect();
  if (bounds.width === 0 && bounds.height === 0) return undefined;
  return { text, ...buttonPlace(bounds, innerWidth) };
}
