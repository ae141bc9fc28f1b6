import { isId } from '#base/isId.ts';

/** Reads a count or an id from an address. Returns undefined for any other text. */
export function parsePositiveIntegerParam(text?: string | null): number | undefined {
  const number = /^[1-9]\d*$/.test(text ?? '') ? Number(text) : undefined;
  return isId(number) ? number : undefined;
}
