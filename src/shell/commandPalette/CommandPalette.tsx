import { useEffect } from 'react';
import { useShortcuts } from '../commands/useShortcuts.ts';
import { PendingDialog } from '#ui/dialogQueue/PendingDialog.tsx';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { whenIdle } from '#base/whenIdle.ts';
import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';

const close = () => useShellLayoutStore.getState().setPaletteOpen(false);

const PaletteDialog = lazyPart(
  'palette',
  async () => (await import('./PaletteDialog.tsx')).PaletteDialog,
  ({ failure }) => <PendingDialog onClose={close} failure={failure} takesKeys />,
);

/** Finds threads, projects, moments, pages and commands; owns the shortcuts of the workspace. */
export function CommandPalette() {
  const open = useShellLayoutStore(({ paletteOpen }) => paletteOpen);
  useShortcuts();
  useEffect(() => whenIdle(() => void PaletteDialog.preload()), []);
  return open && <PaletteDialog />;
}
