/*
 * Checks that the assistant waits for a silent broadcast to connect, then stays through a later
 * reconnection.
 */
import { expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { type SeenBroadcast, unseenBroadcast } from './followBroadcast.ts';
import type { LoadedSession } from './useConferenceSession.ts';
import { useHasTranscriptLoaded } from './useHasTranscriptLoaded.ts';

const Assistant = (session: LoadedSession) => useHasTranscriptLoaded(session) && 'Ask a question';

test('shows the assistant even if nobody speaks, and keeps it while the talk connects again', async () => {
  const show = (connection: SeenBroadcast['connection']) => {
    // Streaming is on and nobody has spoken, so only the connection can open the gate.
    const session = { streaming: true, broadcast: { ...unseenBroadcast, connection } };
    return renderElement(<Assistant {...(session as LoadedSession)} />).textContent;
  };
  expect(show('connecting')).toBe('');
  await expect.poll(() => show('open')).toBe('Ask a question');
  // The connection no longer counts as answered, so only the remembered result keeps the text.
  expect(show('connecting')).toBe('Ask a question');
});
