import type { Page } from '@playwright/test';

/** The texts and controls of a page that end beyond the window, or beyond what hides them, where nobody can scroll to them. */
export const cutOff = (page: Page): Promise<string[]> =>
  page.evaluate(() => {
    const controls = 'a, button, input, select, textarea, [role="button"]';

    /** Whether somebody can bring all of it into view. What ends in an ellipsis was shortened on purpose. */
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
        // Who scrolls down should not have to scroll sideways as well.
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
        // How much of a name fits into its time, a calendar decides.
        .filter(
          (element) => !element.closest('.sr-only, [inert], [aria-hidden="true"], .sx__event'),
        )
        .filter((element) => boxesOf(element).some((box) => !isWithinReach(element, box)))
        .map((element) => element.outerHTML.slice(0, 200))
    );
  });
