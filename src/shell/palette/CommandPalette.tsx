import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';
import { PaletteDialog } from './PaletteDialog.tsx';
import { useWorkspaceShortcuts } from './useWorkspaceShortcuts.ts';

/** Finds threads, projects, moments, pages and commands; owns the shortcuts of the workspace. */
export function CommandPalette() {
  const open = useShellLayoutStore(({ paletteOpen }) => paletteOpen);
  useWorkspaceShortcuts();
  return open && <PaletteDialog />;
}
