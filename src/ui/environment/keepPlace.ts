const isUsable = (element: Element) => element.isConnected && !element.matches(':disabled');

/**
 * Browsers let go of the focus when what has it is disabled or goes away. It passes to what stood around it, so that the
 * keyboard and the voice of a screen reader go on from there. For the `ref` of a part of a page.
 */
export function keepPlace(region: HTMLElement | null): (() => void) | undefined {
  if (!region) return undefined;
  /** What has the focus, and what is around it, up to the region. */
  let place: HTMLElement[] = [];

  function enter({ target }: FocusEvent): void {
    place = [];
    for (let at = target as HTMLElement | null; at && region!.contains(at); at = at.parentElement)
      place.push(at);
  }
  function leave({ target }: FocusEvent): void {
    // Some browsers tell it of what goes away, too, and before it has gone.
    queueMicrotask(() => {
      const hasLeft = target === place[0] && isUsable(place[0]!);
      if (hasLeft && document.activeElement !== target) place = [];
    });
  }
  const changes = new MutationObserver(() => {
    const [focused, ...around] = place;
    if (!focused || isUsable(focused)) return;
    place = [];
    const active = document.activeElement;
    const next = around.find(isUsable);
    if (!next || (active !== document.body && active !== focused)) return;
    if (next.tabIndex < 0) next.tabIndex = -1;
    next.focus({ preventScroll: true });
  });
  region.addEventListener('focusin', enter);
  region.addEventListener('focusout', leave);
  changes.observe(region, { childList: true, subtree: true, attributeFilter: ['disabled'] });
  return () => {
    region.removeEventListener('focusin', enter);
    region.removeEventListener('focusout', leave);
    changes.disconnect();
  };
}
