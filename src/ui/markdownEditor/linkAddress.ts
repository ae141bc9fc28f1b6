import { isLinkAddress } from '#base/isLinkAddress.ts';

/**
 * Returns a typed address, with "https://" if the protocol is missing. Returns undefined if a link must not lead there.
 */
export function linkAddress(typed: string): string | undefined {
  const text = typed.trim();
  if (!text) return undefined;
  const address = /^[a-z][a-z\d+.-]*:/i.test(text) ? text : `https://${text}`;
  try {
    return isLinkAddress(new URL(address).protocol) ? address : undefined;
  } catch {
    return undefined;
  }
}
