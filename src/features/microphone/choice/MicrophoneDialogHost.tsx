import type { ReactElement } from 'react';
import { useWasTrue } from '#ui/environment/useWasTrue.ts';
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
  return useWasTrue(isNeeded) ? <MicrophoneDialog /> : null;
}
