export const styleGuideAddress = '/ui2/style.md';

export async function readStyleGuide(signal: AbortSignal): Promise<string> {
  const reply = await fetch(styleGuideAddress, { cache: 'no-cache', signal });
  // If the file is missing, the server may answer with the HTML page of the application.
  const isPage = reply.headers.get('content-type')?.includes('text/html');
  if (!reply.ok || isPage) throw new Error(`no style guide: ${reply.status}`);
  return reply.text();
}
