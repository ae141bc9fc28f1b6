import { type ComponentType, createContext, use } from 'react';
import { useTabletOrWider } from '../environment/tabletOrWider.ts';

/** What a page knows of the frame around it. */
interface Surroundings {
  /** The application frame surrounds it; else it stands alone. */
  framed: boolean;
  /** The workspace frame, which has a sidebar of its own and a pane beside the page. */
  inWorkspace: boolean;
  /** Opens the account drawer, where no sidebar has a button for it. */
  AccountButton?: ComponentType<{ className?: string }>;
  /** Shows a moment in the pane beside the page, where there is one. */
  openMomentBeside?: (momentId: number, title: string) => void;
  /** Looks for words in all that the user has, where the frame can. */
  searchEverything?: (words: string) => void;
}

export const FrameContext = createContext<Surroundings>({
  framed: false,
  inWorkspace: false,
});

export const useFrameContext = (): Surroundings => use(FrameContext);

/** On phones, the header of the classic frame names the page and leads back: the page need not do so again. */
export function useNamedByFrame(): boolean {
  const { inWorkspace } = useFrameContext();
  const tabletOrWider = useTabletOrWider();
  return !inWorkspace && !tabletOrWider;
}
