import type { HtmlTagDescriptor, Plugin } from 'vite';

const entry = `${process.cwd()}/src/app/entry.ts`;
const main = `${process.cwd()}/src/app/main.ts`;

/**
 * Puts all that the application starts with into one file, and fetches it beside the small entry that decides whether
 * to run it. Left alone, the start would be scattered over a file for each set of pages that share a part.
 */
export function startChunk(): Plugin {
  const started = new Set<string>();
  return {
    name: 'start-chunk',
    apply: 'build',
    config: () => ({
      build: {
        rolldownOptions: {
          output: {
            codeSplitting: {
              includeDependenciesRecursively: false,
              groups: [{ name: 'start', test: (id) => started.has(id) }],
            },
          },
        },
      },
    }),
    buildEnd() {
      const partsOf = (id: string, parts = new Set<string>()): Set<string> => {
        if (!parts.has(id)) {
          parts.add(id);
          this.getModuleInfo(id)?.importedIds.forEach((part) => partsOf(part, parts));
        }
        return parts;
      };
      const entered = partsOf(entry);
      for (const id of partsOf(main)) if (!entered.has(id)) started.add(id);
    },
    transformIndexHtml(_html, { bundle = {} }) {
      return Object.values(bundle)
        .filter(({ name }) => name === 'start')
        .map(({ fileName }): HtmlTagDescriptor => {
          const attrs = { rel: 'modulepreload', crossorigin: true, href: `/${fileName}` };
          return { tag: 'link', attrs, injectTo: 'head' };
        });
    },
  };
}
