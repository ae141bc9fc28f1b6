import { useEffect, useState } from 'react';

export const styleGuideAddress = '/ui2/style.md';

type StyleGuide = { state: 'loading' | 'error' } | { state: 'ready'; text: string };

async function readStyleGuide(signal: AbortSignal): Promise<string> {
  const reply = await fetch(styleGuideAddress, { cache: 'no-cache', signal });
  // Where the file is missing, the application's own page may come in its place.
  const isPage = reply.headers.get('content-type')?.includes('text/html');
  if (!reply.ok || isPage) throw new Error(`no style guide: ${reply.status}`);
  return reply.text();
}

/** The written style guide, and what reads it again. */
export function useStyleGuide(): [guide: StyleGuide, retry: () => void] {
  const [guide, setGuide] = useState<StyleGuide>({ state: 'loading' });
  const [attempt, setAttempt] = useState(0);

  useEffect(() => {
    const reading = new AbortController();
    readStyleGuide(reading.signal).then(
      (text) => setGuide({ state: 'ready', text }),
      () => reading.signal.aborted || setGuide({ state: 'error' }),
    );
    return () => reading.abort();
  }, [attempt]);

  const retry = () => {
    setGuide({ state: 'loading' });
    setAttempt(attempt + 1);
  };
  return [guide, retry];
}
