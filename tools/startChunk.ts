import type { Plugin } from 'vite';

const bootPage = `${process.cwd()}/index.html`;

/**
 * Puts all that the application starts with into one file, and fetches it beside the small entry that decides whether
 * to run it. Left alone, the start would be scattered over a file for each set of pages that share a part.
 */
export function startChunk(): Plugin {
  /** The boot page with its entry and its styles. */
  const entered = new Set<string>();
  return {
    name: 'start-chunk',
    apply: 'build',
    config: () => ({
      build: {
        chunkSizeWarningLimit: 700,
        rolldownOptions: {
          input: ['index.html', 'src/app/main.ts'],
          output: {
            codeSplitting: {
              includeDependenciesRecursively: false,
              groups: [{ name: 'main', tags: ['$initial'], test: (id) => !entered.has(id) }],
            },
          },
        },
      },
    }),
    buildEnd() {
      const enter = (id: string): void => {
        if (entered.has(id)) return;
        entered.add(id);
        this.getModuleInfo(id)?.importedIds.forEach(enter);
      };
      enter(bootPage);
    },
    transformIndexHtml(_html, { bundle = {} }) {
      const start = Object.values(bundle).find(({ name }) => name === 'main')!;
      const attrs = { rel: 'modulepreload', crossorigin: true, href: `/${start.fileName}` };
      return [{ tag: 'link', attrs, injectTo: 'head' }];
    },
  };
}
