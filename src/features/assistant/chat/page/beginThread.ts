import { isNativeShell } from '#hosts/facts.ts';
import { focusComposer } from '#ui/environment/focusComposer.ts';
import { useProfileStore } from '../profileStore.ts';

/** Shows an empty thread in the project, or a personal one. */
export function beginThread(projectId?: string): void {
  useProfileStore.getState().newSession(projectId);
  // On a phone the keyboard would cover the page before the user has seen it.
  if (!isNativeShell()) focusComposer();
}
