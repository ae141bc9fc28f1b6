import type { Plugin } from 'vite';

const router = `${process.cwd()}/node_modules/react-router/dist/production`;

/** Brings the router without what nobody here uses of it. */
export function leanRouter(): Plugin {
  return {
    name: 'lean-router',
    apply: 'build',
    config: () => ({
      resolve: {
        // By its own name the package brings its checks for developers along.
        alias: [
          { find: /^react-router$/, replacement: `${router}/index.mjs` },
          { find: /^react-router\/dom$/, replacement: `${router}/dom-export.mjs` },
        ],
      },
    }),
    transform: {
      filter: { id: /\/react-router\/dist\// },
      handler: (code) =>
        code
          // For all that a build can tell, these do something, and it would keep every component.
          .replace(/^\w+\.displayName = .*$/gm, '')
          .replace(/(?<= = )React\w*\.(forwardRef|createContext)\(/g, '/* @__PURE__ */ $&')
          .replace(/(?<= = )class extends .*?^\}/gms, '/* @__PURE__ */ (() => $&)()')
          // Only applications that a server renders fetch pages ahead this way, and none of ours watches its routes.
          .replace('shouldPrefetch && !isAbsolute', 'false')
          .replaceAll('init.instrumentations', 'undefined'),
    },
  };
}
