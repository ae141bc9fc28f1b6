import { addHostListener } from '../listeners.ts';
import { getDesktopPlugin } from './host.ts';
import type { TranscriptWindowMessage } from './transcriptActions.ts';
import { parseTranscriptFrameMessage, type TranscriptFrame } from './transcriptFrame.ts';

const mainWindow = 'main';

/** Sends a message to the main window. A message that gets lost isn't repeated. */
export async function tellMainWindow(message: TranscriptWindowMessage): Promise<void> {
  try {
    await getDesktopPlugin('Windows', ['post'])?.post({ to: mainWindow, message });
  } catch (failure) {
    console.error('[float] post failed', failure);
  }
}

/**
 * Calls back with each frame that the main window sends to the floating transcript. Returns a function that stops
 * listening.
 */
export function receiveTranscriptFrames(onFrame: (frame: TranscriptFrame) => void): () => void {
  const windows = getDesktopPlugin('Windows', ['post']);
  if (!windows) return () => {};
  const { added, remove } = addHostListener(windows, 'message', ({ from, message }) => {
    const frame = from === mainWindow ? parseTranscriptFrameMessage(message) : undefined;
    if (frame) onFrame(frame);
  });
  void added.then(
    () => tellMainWindow({ type: 'transcript-ready' }),
    (failure: unknown) => console.error('[float] listening to the main window failed', failure),
  );
  return remove;
}
