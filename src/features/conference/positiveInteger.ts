import { isId } from '#base/isId.ts';

/** A count or an id in an address; nothing for any other text. */
export function parsePositiveIntegerParam(text?: string | null): number | undefined {
  const number = /^[1-9]\d*$/.test(text ?? '') ? Number(text) : undefined;
  return isId(number) ? number : undefined;
}
