import { addHostListener } from '../listeners.ts';
import { getDesktopPlugin } from './host.ts';
import type { TranscriptWindowMessage } from './transcriptActions.ts';
import { parseTranscriptFrameMessage, type TranscriptFrame } from './transcriptFrame.ts';

const mainWindow = 'main';

/** Tells the main window something. It is not told again what it did not hear. */
export async function tellMainWindow(message: TranscriptWindowMessage): Promise<void> {
  try {
    await getDesktopPlugin('Windows', ['post'])?.post({ to: mainWindow, message });
  } catch (failure) {
    console.error('[float] post failed', failure);
  }
}

/** Takes what the main window wants to be shown, from now on. Returns what stops it. */
export function receiveTranscriptFrames(onFrame: (frame: TranscriptFrame) => void): () => void {
  const windows = getDesktopPlugin('Windows', ['post']);
  if (!windows) return () => {};
  const { added, remove } = addHostListener(windows, 'message', ({ from, message }) => {
    const frame = from === mainWindow ? parseTranscriptFrameMessage(message) : undefined;
    if (frame) onFrame(frame);
  });
  void added.then(
    () => tellMainWindow({ type: 'transcript-ready' }),
    (failure: unknown) => console.error('[float] nothing can be heard', failure),
  );
  return remove;
}
