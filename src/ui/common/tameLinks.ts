import { isLinkAddress } from '#base/isLinkAddress.ts';

function tame(link: Element): void {
  const address = link.getAttribute('href') ?? '';
  link.removeAttribute('xlink:href');
  link.removeAttribute('target');
  // A page that is written into ours takes the places in it for places in ours.
  if (address.startsWith('#')) return link.setAttribute('href', `about:srcdoc${address}`);
  if (!isLinkAddress(address)) return link.removeAttribute('href');
  link.setAttribute('target', '_blank');
  link.setAttribute('rel', 'noopener noreferrer');
}

/**
 * A page that somebody else wrote, whose links neither take its place nor tell where they were opened. Those to places in
 * it lead there.
 */
export function withTameLinks(html: string): string {
  const page = new DOMParser().parseFromString(html, 'text/html');
  // It would make addresses elsewhere of the places.
  for (const base of page.querySelectorAll('base')) base.remove();
  for (const link of page.querySelectorAll('a, area')) tame(link);
  return `${page.doctype ? '<!doctype html>' : ''}${page.documentElement.outerHTML}`;
}
