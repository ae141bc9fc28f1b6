import { type ReactElement, useState } from 'react';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { useMicrophoneSelectionStore } from '../devices/selection.ts';

const MicrophoneDialog = lazyPart(
  'microphone-dialog',
  async () => (await import('./MicrophoneDialog.tsx')).MicrophoneDialog,
);

export const preloadMicrophoneDialog = MicrophoneDialog.preload;

/**
 * Loads the microphone's dialogs when one of them is first needed, and then keeps them. Used once, at the root of the
 * application.
 */
export function MicrophoneDialogHost(): ReactElement | null {
  const isNeeded = useMicrophoneSelectionStore(
    ({ prompt, settingsOpen }) => !!prompt || settingsOpen,
  );
  const [wasNeeded, setWasNeeded] = useState(false);
  if (isNeeded && !wasNeeded) setWasNeeded(true);
  return wasNeeded ? <MicrophoneDialog /> : null;
}
