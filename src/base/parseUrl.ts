/** Nothing for a text that is no complete address. Older browsers can only throw. */
export function parseUrl(text: string): URL | undefined {
  try {
    return new URL(text);
  } catch {
    return undefined;
  }
}
