import { lazy, Suspense, type ComponentType } from 'react';
import { loadWithChunkReload } from './chunkReload.ts';
import { PageSpinner } from './PageSpinner.tsx';

/**
 * A page whose module loads when it is first shown. It loads inside the element and not in the router, so that the
 * reload for a missing module happens on the new address.
 */
export function lazyPage<Props extends object>(
  name: string,
  importer: () => Promise<{ default: ComponentType<Props> }>,
): ComponentType<Props> {
  const Page = lazy(() => loadWithChunkReload(name, importer)) as unknown as ComponentType<Props>;
  return (props) => (
    <Suspense fallback={<PageSpinner />}>
      <Page {...props} />
    </Suspense>
  );
}
