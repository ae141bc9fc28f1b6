/** Whether a text is a complete HTTP or HTTPS URL. */
export function isHttpUrl(text: string): boolean {
  try {
    const { protocol, hostname } = new URL(text.trim());
    return (protocol === 'http:' || protocol === 'https:') && hostname !== '';
  } catch {
    return false;
  }
}
