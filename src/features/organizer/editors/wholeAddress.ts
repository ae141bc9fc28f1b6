/** Matches a path of this service and an e-mail address. Neither needs `https://`. */
const otherAddress = /^\/|^[^/]+@[^/]+$/;

/** Adds `https://` to the address of a website, because most users don't type that part. */
export function wholeAddress(typed: string): string {
  const address = typed.trim();
  const isWhole = !address || address.includes('://') || otherAddress.test(address);
  return isWhole ? address : `https://${address}`;
}
