/*
 * Bridges the time between opening the palette and having its code. What the user types goes into
 * the shell layout store as `paletteWords`, and `useCommandPalette` starts with these words, so no
 * input is lost.
 */
import { useEffect } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { PendingDialog } from '#ui/dialogQueue/PendingDialog.tsx';
import { useCloseByEscape } from '#ui/environment/useCloseByEscape.ts';
import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';

const { setPaletteOpen } = useShellLayoutStore.getState();
const close = () => setPaletteOpen(false);

interface PaletteStandInProps {
  returnFocus: () => void;
  failure?: unknown;
}

/** Shows an invisible text field that receives the user's input until the palette has loaded. */
export function PaletteStandIn({ returnFocus, failure }: PaletteStandInProps) {
  const { t } = useTranslation();
  const words = useShellLayoutStore(({ paletteWords }) => paletteWords);
  useCloseByEscape(true, close);
  useEffect(() => {
    // Without the palette there is nothing to wait for, so a failure closes it. Only undefined
    // means that nothing has failed.
    if (failure !== undefined) close();
  }, [failure]);
  useEffect(
    () => () => {
      // On unmounting, an open palette means that the real dialog takes over and needs the focus.
      // Only if the palette was closed does the focus go back.
      if (!useShellLayoutStore.getState().paletteOpen) returnFocus();
    },
    [returnFocus],
  );
  return (
    <>
      <PendingDialog />
      <input
        // oxlint-disable-next-line jsx-a11y/no-autofocus -- the user has just asked for the palette
        autoFocus
        aria-label={t('ui2.shell.palette.label')}
        className="pointer-events-none fixed top-0 opacity-0"
        value={words}
        onChange={({ target }) => setPaletteOpen(true, target.value)}
      />
    </>
  );
}
