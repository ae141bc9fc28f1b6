/** Whether a host name means this machine. */
export const isLoopback = (host: string): boolean =>
  host === 'localhost' || host === '[::1]' || /^127\.\d+\.\d+\.\d+$/.test(host);

/**
 * Whether the connection to a URL can't be read or changed on the way. True for HTTPS, and for a server on this device
 * if the page came from this device, too.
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
