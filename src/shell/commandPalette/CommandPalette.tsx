import { useFocusReturn } from '#ui/environment/focusReturn.ts';
import { useShortcuts } from '../commands/useShortcuts.ts';
import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';
import { PaletteDialog } from './PaletteDialog.tsx';

/**
 * Shows the palette in which the user finds threads, projects, moments, pages and commands. Also handles the keyboard
 * shortcuts of the workspace.
 */
export function CommandPalette() {
  const open = useShellLayoutStore(({ paletteOpen }) => paletteOpen);
  const returnFocus = useFocusReturn(open);
  useShortcuts();
  return open && <PaletteDialog returnFocus={returnFocus} />;
}
