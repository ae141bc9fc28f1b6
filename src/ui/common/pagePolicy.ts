/** A page of the assistant may run its own scripts, and can neither load nor send anything. */
export const framePolicy = [
  "default-src 'none'",
  "style-src 'unsafe-inline'",
  "script-src 'unsafe-inline'",
  'img-src data: blob:',
  'font-src data:',
  'media-src data: blob:',
].join('; ');

const meta = `<meta http-equiv="Content-Security-Policy" content="${framePolicy}">`;

/** Puts the policy before everything that could load something. */
export function withFramePolicy(html: string): string {
  const [start = ''] = /^\s*<!doctype[^>]*>/i.exec(html) ?? [];
  return start + meta + html.slice(start.length);
}
