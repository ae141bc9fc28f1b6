import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';
import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';

/** On phones, the header of the classic frame names the page and leads back: the page need not do so again. */
export function useNamedByFrame(): boolean {
  const inWorkspace = useShellLayoutStore(({ active }) => active);
  const tabletOrWider = useTabletOrWider();
  return !inWorkspace && !tabletOrWider;
}
