import { useShortcuts } from '../commands/useShortcuts.ts';
import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';
import { PaletteDialog } from './PaletteDialog.tsx';

/** Finds threads, projects, moments, pages and commands; owns the shortcuts of the workspace. */
export function CommandPalette() {
  const open = useShellLayoutStore(({ paletteOpen }) => paletteOpen);
  useShortcuts();
  return open && <PaletteDialog />;
}
