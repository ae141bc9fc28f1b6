export const styleGuideAddress = '/ui2/style.md';

/** The written style guide. */
export async function readStyleGuide(signal: AbortSignal): Promise<string> {
  const reply = await fetch(styleGuideAddress, { cache: 'no-cache', signal });
  // Where the file is missing, the application's own page may come in its place.
  const isPage = reply.headers.get('content-type')?.includes('text/html');
  if (!reply.ok || isPage) throw new Error(`no style guide: ${reply.status}`);
  return reply.text();
}
