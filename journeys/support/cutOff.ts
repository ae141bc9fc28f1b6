import type { Page } from '@playwright/test';

/**
 * Returns the texts and controls that are cut off at the side of the window or of a container, where the user can't
 * scroll to them.
 */
export const cutOff = (page: Page): Promise<string[]> =>
  page.evaluate(() => {
    const controls = 'a, button, input, select, textarea, [role="button"]';

    /**
     * Whether the user can see the whole box or scroll to it. Text with an ellipsis counts as visible, because it was
     * shortened on purpose.
     */
    const isWithinReach = (of: Element, { left, right }: DOMRect) => {
      let position = 'static';
      for (let around: Element | null = of; around; around = around.parentElement) {
        const style = getComputedStyle(around);
        const holds =
          position === 'static' ||
          position === 'relative' ||
          position === 'sticky' ||
          style.transform !== 'none' ||
          (position === 'absolute' && style.position !== 'static');
        if (!holds) continue;
        position = style.position;
        if (style.overflowX === 'visible' || style.display === 'inline') continue;
        const box = around.getBoundingClientRect();
        if (left >= box.left - 1 && right <= box.right + 1) continue;
        if (style.textOverflow === 'ellipsis') return true;
        if (style.overflowX === 'hidden' || style.overflowX === 'clip') return false;
        // A container that scrolls vertically should not need horizontal scrolling, too.
        if (around.scrollHeight > around.clientHeight + 1) return false;
        [left, right] = [Math.max(left, box.left), Math.min(right, box.right)];
      }
      return left >= -1 && right <= document.documentElement.clientWidth + 1;
    };

    const boxesOf = (element: Element) => {
      if (element.matches(controls)) {
        const { x, y, width, height } = element.getBoundingClientRect();
        const { paddingLeft, paddingRight } = getComputedStyle(element);
        const [start, end] = [parseFloat(paddingLeft), parseFloat(paddingRight)];
        return [new DOMRect(x + start, y, width - start - end, height)];
      }
      const texts = [...element.childNodes].filter(
        (node) => node instanceof Text && node.data.trim() !== '',
      );
      return texts.map((text) => {
        const range = document.createRange();
        range.selectNode(text);
        return range.getBoundingClientRect();
      });
    };

    return (
      [...document.body.querySelectorAll('*')]
        .filter((element) => element.checkVisibility({ visibilityProperty: true }))
        // The calendar may shorten the titles of short events.
        .filter(
          (element) => !element.closest('.sr-only, [inert], [aria-hidden="true"], .sx__event'),
        )
        .filter((element) => boxesOf(element).some((box) => !isWithinReach(element, box)))
        .map((element) => element.outerHTML.slice(0, 200))
    );
  });
