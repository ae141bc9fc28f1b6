/**
 * The content security policy for pages that the assistant has written. They may run their own scripts, but can't load
 * anything.
 */
export const framePolicy = [
  "default-src 'none'",
  "style-src 'unsafe-inline'",
  "script-src 'unsafe-inline'",
  'img-src data: blob:',
  'font-src data:',
  'media-src data: blob:',
].join('; ');

/**
 * The policy for pages that may neither run scripts nor send requests, so that their authors don't learn who reads
 * them.
 */
const scriptlessPolicy = framePolicy.replace("script-src 'unsafe-inline'; ", '');

function withPolicy(html: string, policy: string): string {
  const [start = ''] = /^\s*<!doctype[^>]*>/i.exec(html) ?? [];
  const meta = `<meta http-equiv="Content-Security-Policy" content="${policy}">`;
  return start + meta + html.slice(start.length);
}

/**
 * Adds a policy that allows scripts but no requests. The policy is inserted before all other elements, so that it
 * applies to them.
 */
export const withFramePolicy = (html: string): string => withPolicy(html, framePolicy);

/** Adds a policy that allows neither scripts nor requests. */
export const withScriptlessPolicy = (html: string): string => withPolicy(html, scriptlessPolicy);
