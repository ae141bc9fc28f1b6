import { useEffect } from 'react';
import { useShortcuts } from '../commands/useShortcuts.ts';
import { useFocusReturn } from '#ui/environment/focusReturn.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { preloadWhenIdle } from '#base/preloadWhenIdle.ts';
import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';
import { PaletteStandIn } from './PaletteStandIn.tsx';

const PaletteDialog = lazyPart(
  'palette',
  async () => (await import('./PaletteDialog.tsx')).PaletteDialog,
  PaletteStandIn,
);

/**
 * Shows the palette in which the user finds threads, projects, moments, pages and commands. Also handles the keyboard
 * shortcuts of the workspace.
 */
export function CommandPalette() {
  const open = useShellLayoutStore(({ paletteOpen }) => paletteOpen);
  const returnFocus = useFocusReturn(open);
  useShortcuts();
  useEffect(() => preloadWhenIdle(PaletteDialog.preload), []);
  return open && <PaletteDialog returnFocus={returnFocus} />;
}
