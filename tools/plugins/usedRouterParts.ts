import type { Plugin } from 'vite';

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
        .replace(/(?<=^var \w+ = )(?=\w+\.(forwardRef|memo)\()/gm, '/* @__PURE__ */ '),
  },
});
