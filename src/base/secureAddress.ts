/** Whether a host name means this machine. */
export const isLoopback = (host: string): boolean =>
  host === 'localhost' || host === '[::1]' || /^127\.\d+\.\d+\.\d+$/.test(host);

/**
 * Whether nobody can read or change the data sent to a URL. True for HTTPS, and for plain HTTP if both the page and the
 * server are on this device.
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
