import { type ComponentType, createContext, use } from 'react';
import { useTabletOrWider } from '../environment/tabletOrWider.ts';

/** What a page knows about the frame around it. */
interface Surroundings {
  /** Whether the application's frame surrounds the page. Some pages are shown without a frame. */
  framed: boolean;
  /** Whether this is the workspace frame, which has a sidebar and a pane beside the page. */
  inWorkspace: boolean;
  /** A button that opens the account drawer. Undefined if the sidebar already has such a button. */
  AccountButton?: ComponentType<{ className?: string }>;
  /** Shows a moment in the pane beside the page. Undefined if the frame has no such pane. */
  openMomentBeside?: (momentId: number, title: string) => void;
  /** Searches everything that belongs to the user. Undefined if the frame has no search. */
  searchEverything?: (words: string) => void;
}

export const FrameContext = createContext<Surroundings>({
  framed: false,
  inWorkspace: false,
});

export const useFrameContext = (): Surroundings => use(FrameContext);

/**
 * Whether the frame's header already shows the title and a back button, so that the page doesn't need them. This is the
 * case on phones with the classic frame.
 */
export function useNamedByFrame(): boolean {
  const { inWorkspace } = useFrameContext();
  const tabletOrWider = useTabletOrWider();
  return !inWorkspace && !tabletOrWider;
}
