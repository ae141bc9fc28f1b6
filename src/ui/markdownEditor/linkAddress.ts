import { isLinkAddress } from '#base/isLinkAddress.ts';

/** The address that a link may lead to, as it was typed; nothing where it may not. */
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
