/** A double click on a link would open its page twice, and the first way back would lead nowhere. */
export function followLinksOnce(): void {
  const refuse = (event: MouseEvent) => {
    const link = event.detail > 1 && (event.target as Element).closest('a[href]');
    if (!link) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  window.addEventListener('click', refuse, { capture: true });
}
