import { createContext, useContext } from 'react';
import type { ArtifactPanelController } from './useArtifactPanel.ts';

/** The panel in which the files of a thread open; absent where they can only be downloaded. */
export const ArtifactPanelContext = createContext<
  Pick<ArtifactPanelController, 'artifact' | 'open'> | undefined
>(undefined);

export const useArtifactPanelContext = () => useContext(ArtifactPanelContext);
