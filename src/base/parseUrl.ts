/** Returns undefined if the text is no complete URL. `URL.parse` does the same, but is missing in older browsers. */
export function parseUrl(text: string): URL | undefined {
  try {
    return new URL(text);
  } catch {
    return undefined;
  }
}
