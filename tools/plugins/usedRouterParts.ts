import type { Plugin } from 'vite';

/**
 * Removes the names that the router gives to its components for developers. The bundler would otherwise keep components
 * that are not used.
 */
export const usedRouterParts = (): Plugin => ({
  name: 'used-router-parts',
  apply: 'build',
  transform: {
    filter: { id: /\/node_modules\/react-router\// },
    handler: (code) =>
      code
        .replace(/^\w+\.displayName = ".*";$/gm, '')
        // Prefetching, instrumentation and redirects thrown by components work only with the router's own server.
        .replace(
          /shouldPrefetch && !isAbsolute|(?<=if \()(init\.instrumentations(?=\))|this\.context\b)/g,
          'false',
        )
        .replace(/(?<=^var \w+ = )(?=\w+\.(forwardRef|memo)\()/gm, '/* @__PURE__ */ '),
  },
});
