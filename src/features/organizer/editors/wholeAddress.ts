/** A path of this service, or an e-mail address, with or without its scheme. */
const otherAddress = /^\/|^[^/]+@[^/]+$/;

/** Who types the address of a website leaves out what all of them begin with. */
export function wholeAddress(typed: string): string {
  const address = typed.trim();
  const isWhole = !address || address.includes('://') || otherAddress.test(address);
  return isWhole ? address : `https://${address}`;
}
