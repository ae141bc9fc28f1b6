/** A page of the assistant may run its own scripts, and can load nothing. */
export const framePolicy = [
  "default-src 'none'",
  "style-src 'unsafe-inline'",
  "script-src 'unsafe-inline'",
  'img-src data: blob:',
  'font-src data:',
  'media-src data: blob:',
].join('; ');

/** Nobody hears that, and when, somebody reads the page. */
const stillPolicy = framePolicy.replace("script-src 'unsafe-inline'; ", '');

function withPolicy(html: string, policy: string): string {
  const [start = ''] = /^\s*<!doctype[^>]*>/i.exec(html) ?? [];
  const meta = `<meta http-equiv="Content-Security-Policy" content="${policy}">`;
  return start + meta + html.slice(start.length);
}

/** Puts the policy before everything that could load something. */
export const withFramePolicy = (html: string): string => withPolicy(html, framePolicy);

/** The same for a page that runs no scripts. */
export const withStillPolicy = (html: string): string => withPolicy(html, stillPolicy);
