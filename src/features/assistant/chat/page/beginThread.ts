import { writeOn } from '../composer/draftField.ts';
import { useProfileStore } from '../profileStore.ts';
import type { ChatWorkspace } from '../workspace.ts';

/** Shows an empty thread in the project of the page. */
export function beginThread({ place, field }: ChatWorkspace): void {
  useProfileStore.getState().newSession(place.projectId);
  requestAnimationFrame(() => writeOn(field.current));
}
