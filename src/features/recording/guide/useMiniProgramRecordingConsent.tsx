import '#base/unbuilt.ts';
import type { ReactNode } from 'react';

export interface MiniProgramRecordingConsent {
  miniProgram: boolean;
  /** Runs the action at once, or after the user has agreed. */
  beforeRecording: (action: () => void) => void;
  dialog: ReactNode;
}

/** In the mini program, a recording ends with its page: the user must know that before the first word. */
export function useMiniProgramRecordingConsent(): MiniProgramRecordingConsent {
  throw new Error('Not there yet');
}
