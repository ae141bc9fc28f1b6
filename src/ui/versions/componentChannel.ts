import { createContext, useContext } from 'react';
import { componentVersions, type VersionedComponent } from './componentVersions.ts';

export type ComponentChannel = 'stable' | 'preview';

const ChannelContext = createContext<ComponentChannel>('stable');

/** Says which version the components below it show. */
export const ComponentChannelProvider = ChannelContext.Provider;

/** The value of a versioned component's `data-vl-preview`: "true" where its next version is to be shown. */
export function usePreviewMarker(key: VersionedComponent): 'true' | undefined {
  const { stable, preview = 0 } = componentVersions[key];
  return useContext(ChannelContext) === 'preview' && preview > stable ? 'true' : undefined;
}
