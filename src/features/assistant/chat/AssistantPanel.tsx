import '#base/unbuilt.ts';
import type { MomentContext } from '#routing/assistantTask.ts';

export interface AssistantPanelProps {
  hidden: boolean;
  liftedForTabs: boolean;
  /** The moment that the user is looking at. */
  momentContext?: MomentContext;
  /** Receives the panel while there is room beside the page. */
  container: HTMLElement | null;
  /** Of the page and the container together, in pixels. */
  availableWidth: number;
}

/** The assistant beside or over any page. */
export const AssistantPanel = (_props: AssistantPanelProps): null => null;
