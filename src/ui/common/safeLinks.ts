import { isLinkAddress } from '#base/isLinkAddress.ts';

function makeSafe(link: Element): void {
  const address = link.getAttribute('href') ?? '';
  link.removeAttribute('xlink:href');
  link.removeAttribute('target');
  // In a frame with `srcdoc`, the browser resolves "#part" against the address of the surrounding page. So add the
  // frame's own address.
  if (address.startsWith('#')) return link.setAttribute('href', `about:srcdoc${address}`);
  if (!isLinkAddress(address)) return link.removeAttribute('href');
  link.setAttribute('target', '_blank');
  link.setAttribute('rel', 'noopener noreferrer');
}

/**
 * Returns the HTML of an untrusted page with safe links. Links to other pages open in a new tab and send no referrer.
 * Links to a part of the page scroll there.
 */
export function withSafeLinks(html: string): string {
  const page = new DOMParser().parseFromString(html, 'text/html');
  // With a `base` element, links to a part of the page would lead to another site.
  for (const base of page.querySelectorAll('base')) base.remove();
  for (const link of page.querySelectorAll('a, area')) makeSafe(link);
  return `${page.doctype ? '<!doctype html>' : ''}${page.documentElement.outerHTML}`;
}
