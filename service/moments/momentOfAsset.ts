import type { Store } from '../store.ts';

/** Returns the moment to which a stored file belongs. */
export function momentOfAsset({ collections }: Store, assetId: string) {
  const owner = collections.assets.ownerOf(assetId);
  const details = owner === undefined ? [] : collections.moments.of(owner);
  return details.find(({ sources }) => sources.some((source) => String(source.assetId) === assetId))
    ?.moment;
}
