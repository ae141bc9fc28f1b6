import type { Plugin } from 'vite';

/** Pages fetch what they show themselves: no route has a loader, an action, or parts that are found out later. */
const neverCalled = [
  'handleAction',
  'callLoadersAndMaybeResolveData',
  'startRedirectNavigation',
  'discoverRoutes',
  'fetch2',
  'handleFetcherAction',
  'handleFetcherLoader',
  'getMatchesToLoad',
  'createClientSideRequest',
];
const bodies = new RegExp(
  `^( *)((?:async )?function (?:${neverCalled.join('|')})\\()[^]*?^\\1}$`,
  'gm',
);

/** Leaves out the parts of the router that nobody uses. The names that it gives them for developers would keep them. */
export const usedRouterParts = (): Plugin => ({
  name: 'used-router-parts',
  apply: 'build',
  transform: {
    filter: { id: /\/node_modules\/react-router\// },
    handler: (code) =>
      code
        .replace(/^\w+\.displayName = ".*";$/gm, '')
        // It prefetches and reports only for its own server.
        .replace(/shouldPrefetch && !isAbsolute|(?<=if \()init\.instrumentations(?=\))/g, 'false')
        .replace(/(?<=^var \w+ = )(?=\w+\.(forwardRef|memo)\()/gm, '/* @__PURE__ */ ')
        .replace(/let { dsMatches, revalidatingFetchers } = getMatchesToLoad\([^]*?\);/g, '')
        .replace(
          /(?<=if \()(!init\.dataStrategy && [^]*?revalidatingFetchers\.length === 0|!opts \|\| !isSubmissionNavigation\(opts\))(?=\))/g,
          'true',
        )
        .replace(bodies, '$1$2) {}'),
  },
});
