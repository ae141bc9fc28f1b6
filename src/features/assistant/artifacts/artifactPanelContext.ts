import { createContext, useContext } from 'react';
import type { ArtifactPanelController } from './useArtifactPanel.ts';

/** The panel that opens the files of a thread. Undefined where files can only be downloaded. */
export const ArtifactPanelContext = createContext<
  Pick<ArtifactPanelController, 'artifact' | 'open'> | undefined
>(undefined);

export const useArtifactPanelContext = () => useContext(ArtifactPanelContext);
