/** Whether a host name means this machine. */
export const isLoopback = (host: string): boolean =>
  host === 'localhost' || host === '[::1]' || /^127\.\d+\.\d+\.\d+$/.test(host);

/**
 * Whether nobody on the way can read or change what is sent to or loaded from the address: https, or a server on this
 * device while the page itself came from this device, as browsers see it.
 */
export function isSecureAddress(
  url: string | URL,
  pageHost: string | undefined = globalThis.location?.hostname,
): boolean {
  try {
    const { protocol, hostname } = new URL(url);
    if (protocol === 'https:') return true;
    return (
      protocol === 'http:' && isLoopback(hostname) && pageHost !== undefined && isLoopback(pageHost)
    );
  } catch {
    return false;
  }
}
